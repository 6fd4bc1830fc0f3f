import { toSafeLinkUrl } from './linkUrls.ts';

/** The address of what was copied, if that was one link and nothing else. */
export function getPastedUrlFromHtml(html: string) {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const anchor = body.querySelector('a[href]');
  const href = anchor?.getAttribute('href') ?? '';
  const isAll = anchor?.textContent.trim() === body.textContent.trim();
  return isAll && URL.canParse(href) ? toSafeLinkUrl(href) : undefined;
}
