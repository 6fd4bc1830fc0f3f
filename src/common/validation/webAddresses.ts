import tlds from 'tlds' with { type: 'json' };

const TOP_LEVEL_DOMAINS = new Set<string>(tlds);

const LABEL = String.raw`[\p{L}\p{N}][\p{L}\p{N}\p{M}_-]{0,62}`;
const WITH_SCHEME = String.raw`https?://(?:[^\s/?#@]{1,256}@)?(?:_?${LABEL}(?:\._?${LABEL}){0,10}|\[[\da-f:]+\])`;
const ORIGIN = String.raw`(?:${WITH_SCHEME}|www(?:\.${LABEL}){2,10}|(?<host>${LABEL}(?:\.${LABEL}){1,10}))(?::\d{1,5})?`;

const WHOLE_ADDRESS_REGEX = new RegExp(String.raw`^${ORIGIN}(?:[/?#]\S*)?$`, 'iu');

/** The pattern leaves out the punctuation after an address. */
const ADDRESS_IN_TEXT = String.raw`(?<![\p{L}\p{N}@.-])${ORIGIN}(?:[/?#](?:[^\s()<>]|\([^\s()<>]*\))*(?<![.,;:!?'"]))?`;
const EMAIL_IN_TEXT = String.raw`(?<![\w.%+@-])[\w.%+-]+@(?:[\p{L}\p{N}-]+\.)+\p{L}{2,}`;
const ADDRESS_REGEX = new RegExp(ADDRESS_IN_TEXT, 'giu');
const ADDRESS_OR_EMAIL_REGEX = new RegExp(`${EMAIL_IN_TEXT}|${ADDRESS_IN_TEXT}`, 'giu');

type FoundText = { 0: string; index: number };

/** Without a scheme or "www." only a known ending makes an address, or "Node.js" and "St.John" would be some. */
function cutAtEnding(host: string) {
  const labels = host.split('.');
  const end = labels.findLastIndex((label, order) => order > 0 && TOP_LEVEL_DOMAINS.has(label.toLowerCase()));
  return labels.slice(0, end + 1).join('.');
}

const findAddresses = (text: string, pattern: RegExp): FoundText[] =>
  [...text.matchAll(pattern)].flatMap(({ 0: match, index, groups }) => {
    const host = groups?.host;
    const known = host && cutAtEnding(host);
    if (!host || known === host) return [{ 0: match, index }];
    return known ? [{ 0: known, index }] : [];
  });

/** Most texts hold no address, and this test is much cheaper than the patterns. */
const mayHoldAddress = (text: string) => /[.:]\S/.test(text);

export const findWebAddresses = (text: string) => (mayHoldAddress(text) ? findAddresses(text, ADDRESS_REGEX) : []);

export const findWebAndMailAddresses = (text: string) =>
  mayHoldAddress(text) ? findAddresses(text, ADDRESS_OR_EMAIL_REGEX) : [];

/** Whether the text is a web address. No scheme but http and https passes. */
export function isWebAddress(text: string) {
  const match = WHOLE_ADDRESS_REGEX.exec(text);
  const host = match?.groups?.host;
  return !!match && (!host || cutAtEnding(host) === host);
}
