import { findWebAndMailAddresses } from '../validation/webAddresses.ts';

const toUrl = (address: string) =>
  /^https?:/i.test(address) ? address : `${/^[^/]+@/.test(address) ? 'mailto:' : 'https://'}${address}`;

/** The addresses in a text, each as it is written and with its scheme. */
export const getLinkifyMatchesFromText = (text: string) =>
  findWebAndMailAddresses(text).map(({ 0: match, index }) => ({
    index,
    lastIndex: index + match.length,
    text: match,
    url: toUrl(match),
  }));

export const getLinksFromText = (text: string) => getLinkifyMatchesFromText(text).map(({ url }) => url);

/** Whether the text is one address. Without its scheme it does not count. */
export function isOnlyLinkText(text: string): boolean {
  const links = getLinksFromText(text);
  return links.length === 1 && links[0] === text;
}
