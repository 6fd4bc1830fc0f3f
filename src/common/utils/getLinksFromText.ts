import { LinkifyIt } from 'linkify-it';
import tlds from 'tlds' with { type: 'json' };

const linkify = new LinkifyIt({ fuzzyLink: true }).tlds(tlds);

export const getLinkifyMatchesFromText = (text: string) => linkify.match(text) ?? [];

export const getLinksFromText = (text: string) => getLinkifyMatchesFromText(text).map(({ url }) => url);

/** Whether the text is one address. Without its scheme it does not count. */
export function isOnlyLinkText(text: string): boolean {
  const links = getLinksFromText(text);
  return links.length === 1 && links[0] === text;
}
