import { getLinksFromText } from '#common/utils/getLinksFromText.ts';
import { getPastedUrlFromHtml } from '../../../documentEditor/getPastedUrlFromHtml.ts';
import { toSafeLinkUrl } from '../../../documentEditor/linkUrls.ts';

export const getPastedUrl = (text: string, html: string) =>
  getPastedUrlFromHtml(html) ?? toSafeLinkUrl(getLinksFromText(text)[0]);
