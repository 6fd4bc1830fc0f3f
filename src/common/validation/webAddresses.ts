import tlds from 'tlds' with { type: 'json' };

const TOP_LEVEL_DOMAINS = new Set<string>(tlds);

/** An address of one script for its labels, and of another for the first where no scheme stands before it. */
const getOrigin = (label: string, firstLabel = label) => {
  const withScheme = String.raw`https?://(?:[^\s/?#@]{1,256}@)?(?:_?${label}(?:\._?${label}){0,10}|\[[\da-f:]+\])`;
  return String.raw`(?:${withScheme}|www(?:\.${label}){2,10}|(?<host>${firstLabel}(?:\.${label}){1,10}))(?::\d{1,5})?`;
};

const ANY_LABEL = String.raw`[\p{L}\p{N}][\p{L}\p{N}\p{M}_-]{0,62}`;
const WHOLE_ADDRESS_REGEX = new RegExp(String.raw`^${getOrigin(ANY_LABEL)}(?:[/?#]\S*)?$`, 'iu');

// Many scripts write on right before and after an address, without a blank, so that in a text a Latin label ends where
// another script begins.
const LATIN = String.raw`\p{Script=Latin}\p{N}`;
const LATIN_LABEL = String.raw`[${LATIN}][${LATIN}\p{M}_-]{0,62}`;
const OTHER_LETTER = String.raw`[^\P{L}\p{Script=Latin}]`;
const OTHER_LABEL = String.raw`${OTHER_LETTER}(?:${OTHER_LETTER}|[\p{N}\p{M}_-]){0,62}`;
// A digit after another script belongs to that: could it begin either part, a long text would be tried in all ways.
const LABEL = String.raw`(?:${LATIN_LABEL}|${OTHER_LABEL}(?:(?!\p{N})${LATIN_LABEL})?)`;
const ORIGIN = getOrigin(LABEL, String.raw`(?:${LATIN_LABEL}|(?<!\p{L})${OTHER_LABEL})`);
const START = `(?<![${LATIN}@.]|(?<!${OTHER_LETTER})-)`;

/** Chinese and Japanese punctuation stands without a blank as well. The pattern leaves out any other at the end. */
const WIDE_PUNCTUATION = String.raw`\u3001-\u3003\u3008-\u3011\u3014-\u301f\uff01-\uff0f\uff1a-\uff20\uff3b-\uff40\uff5b-\uff65`;
const PATH_CHARACTER = String.raw`[^\s()<>${WIDE_PUNCTUATION}]`;
const IN_BRACKETS = String.raw`\((?:${PATH_CHARACTER}|\(${PATH_CHARACTER}*\))*\)`;
const ADDRESS_IN_TEXT = `${START}${ORIGIN}(?:[/?#](?:${PATH_CHARACTER}|${IN_BRACKETS})*(?<![.,;:!?'"،؛؟।…”’»]))?`;
const EMAIL_IN_TEXT = String.raw`(?<![\w.%+@-])[\w.%+-]+@(?:${LABEL}\.)+(?:\p{Script=Latin}{2,}|${OTHER_LETTER}{2,})`;
const ADDRESS_REGEX = new RegExp(ADDRESS_IN_TEXT, 'giu');
// The host of an "ftp://" address would lead somewhere else. That of one that was pasted right behind a word does not.
const ADDRESS_OR_EMAIL_REGEX = new RegExp(`(?<!(?<!https?)://)(?:${EMAIL_IN_TEXT}|${ADDRESS_IN_TEXT})`, 'giu');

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
  mayHoldAddress(text)
    ? findAddresses(text, ADDRESS_OR_EMAIL_REGEX).filter(({ 0: match }) => !/^\.|\.\./.test(match))
    : [];

/** Whether the text is a web address. No scheme but http and https passes. */
export function isWebAddress(text: string) {
  const match = WHOLE_ADDRESS_REGEX.exec(text);
  const host = match?.groups?.host;
  return !!match && (!host || cutAtEnding(host) === host);
}
