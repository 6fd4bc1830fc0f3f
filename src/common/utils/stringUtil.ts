import { normalizeText } from './normalizeText.ts';

const UNICODE = { ELLIPSIS: '…' } as const;

export function branchSingular(singular: string, plural: string): (count: unknown) => string;
export function branchSingular(singular: string, plural: string, count: unknown): string;
export function branchSingular(singular: string, plural: string, ...rest: unknown[]) {
  const choose = (count: unknown) => (count === 1 ? singular : plural);
  return rest.length ? choose(rest[0]) : choose;
}

/** Gives a noun its number. The plural must end in a plain "s". */
export const pluralise = (noun: string, count: number) => branchSingular(noun, `${noun}s`, count);

/** Gives a text such as "Ann, Bo and Cy". */
export const formatNameList = (names: readonly string[]) =>
  names.length > 1 ? `${names.slice(0, -1).join(', ')} and ${names.at(-1)}` : names.join('');

/**
 * The names that mail programs copy along, as in "Li, Ann <ann@b.co>" or "ann.li <ann@b.co>". Any other word with a dot in it
 * could be a mistyped address. Without the limits, a long text would hold up the window.
 */
const NAMES_BEFORE_ADDRESSES = /(?<![\w.@-])(?:[^@.<>]|\.(?!\w\w)){0,99}[\w.-]{0,99}"?\s?(?=<[^<>]*@)/g;

/** Takes the wide letters and commas of a Japanese or Chinese keyboard, and Arabic commas, too. */
export const splitEmailAddresses = (text: string) =>
  normalizeText(text, 'NFKC')
    .replace(NAMES_BEFORE_ADDRESSES, '')
    .split(/[\s,;、،؛<>"]+/)
    .filter(Boolean);

/** The words in lower case, joined by hyphens, Latin letters without their accents. Other scripts stay as they are. */
export function slugify(text: string): string {
  const plain = normalizeText(text, 'NFD')
    .replace(/(?<=[a-z])\p{M}+|['’]/giu, '')
    .normalize('NFC')
    .toLowerCase();
  return (plain.match(/[\p{L}\p{N}][\p{L}\p{N}\p{M}]*/gu) ?? []).join('-');
}

/** A character of a script that puts no blanks between its words. */
export const UNSPACED_CHARACTER = String.raw`[\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{scx=Thai}\p{scx=Lao}\p{scx=Khmer}\p{scx=Myanmar}]`;

/** Thai and Lao write some vowels before the consonant that they belong to. */
const LEADING_VOWEL = /^[\u0e40-\u0e44\u0ec0-\u0ec4]$/;

/** Letters as a reader counts them: with their accents and vowels, and never half a character. */
export function splitLetters(text: string): string[] {
  const letters: string[] = [];
  for (const { segment } of new Intl.Segmenter().segment(text)) {
    if (LEADING_VOWEL.test(letters.at(-1) ?? '')) letters.push(letters.pop() + segment);
    else letters.push(segment);
  }
  return letters;
}

/** At most `maxLength` UTF-16 units, cut between whole characters: never inside an emoji or before an accent. */
export function cutText(text: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  // Two more units tell where the last character begins. To look through all of a long text would take a while.
  const beginning = text.slice(0, maxLength + 2);
  return text.slice(0, new Intl.Segmenter().segment(beginning).containing(maxLength)?.index ?? 0);
}

/** As `cutText`, with an ellipsis, which counts towards the length, in place of what is cut off. */
export const truncate = (text: string, maxLength: number) =>
  text.length <= maxLength ? text : cutText(text, maxLength - 1).trimEnd() + UNICODE.ELLIPSIS;

/** A title is one run of words: line breaks and repeated blanks become one blank. */
export const normaliseTitle = (text: string) => text.replace(/\s+/g, ' ').trim();

/** Drops what editable blocks and pasted text leave behind unseen. Joiners stay: emoji and some scripts need them. */
export const cleanEditableContent = (text: string) =>
  text.replaceAll('\u00a0', ' ').replace(/(?!\s)\p{Cc}|[\u200b\ufeff]/gu, '');

export const twoDigits = (value: number) => String(value).padStart(2, '0');
