import { getPastedUrlFromHtml } from '#client/components/documentEditor/getPastedUrlFromHtml.ts';
import { toSafeLinkUrl } from '#client/components/documentEditor/linkUrls.ts';
import { getLinksFromText } from '#common/utils/getLinksFromText.ts';

export const getPastedUrl = (text: string, html: string) =>
  getPastedUrlFromHtml(html) ?? toSafeLinkUrl(getLinksFromText(text)[0]);
