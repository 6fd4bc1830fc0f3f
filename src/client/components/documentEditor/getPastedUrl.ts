import { getLinksFromText } from '#common/utils/getLinksFromText.ts';
import { toSafeLinkUrl } from './linkUrls.ts';

/** The address of what was copied, if that was one link and nothing else. */
function getPastedUrlFromHtml(html: string) {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const anchor = body.querySelector('a[href]');
  const href = anchor?.getAttribute('href') ?? '';
  const isAll = anchor?.textContent.trim() === body.textContent.trim();
  return isAll && URL.canParse(href) ? toSafeLinkUrl(href) : undefined;
}

export const getPastedUrl = (text: string, html: string) =>
  getPastedUrlFromHtml(html) ?? toSafeLinkUrl(getLinksFromText(text)[0]);
