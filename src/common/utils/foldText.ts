import { normalizeText } from './normalizeText.ts';

/** Letters that Unicode does not take apart into a plain one and its accent. */
const PLAIN_LETTERS: Partial<Record<string, string>> = {
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  þ: 'th',
  ħ: 'h',
  ı: 'i',
  ς: 'σ',
  // Persian keyboards have their own of these two, and in Arabic people write either of the other pairs.
  ی: 'ي',
  ک: 'ك',
  ى: 'ي',
  ة: 'ه',
};
const SPECIAL_LETTERS = new RegExp(`[${Object.keys(PLAIN_LETTERS).join('')}]`, 'g');

/**
 * Accents, the vowel points of Hebrew and Arabic, and characters without a width. Marks that make another letter stay,
 * such as those of kana, Thai and the scripts of India.
 */
const ACCENTS =
  /[\p{Cf}\p{VS}\u0640]|[\u0300-\u036f\u0483-\u0487\u0591-\u05bd\u05bf\u05c1\u05c2\u05c4\u05c5\u05c7\u0610-\u061a\u064b-\u065f\u0670]/gu;

const isPlain = (text: string) => !/[^\0-\x7f]/.test(text);

/**
 * The form in which texts and searches are compared: without case, accents and full-width letters. The service stores
 * texts in it, so a change here needs a migration that has them indexed anew.
 */
export function fold(text: string): string {
  if (isPlain(text)) return text.toLowerCase();
  return normalizeText(text, 'NFKD')
    .replace(ACCENTS, '')
    .toLowerCase()
    .replace(SPECIAL_LETTERS, (letter) => PLAIN_LETTERS[letter] ?? letter)
    .normalize('NFC');
}

/** A letter with what is written onto it, which can be letters too: in a Korean syllable taken apart, and narrow kana. */
const CHARACTER = /.[\p{M}\p{Cf}\u1160-\u11ff\uff9e\uff9f]*/gsu;

export type TextMatch = { 0: string; index: number };

/** Finds a global pattern in the folded text. The matches are those whole characters of the text itself. */
export function matchFolded(text: string, pattern: RegExp): TextMatch[] {
  const folded = fold(text);
  const matches = [...folded.matchAll(pattern)];
  if (matches.length === 0 || folded === text.toLowerCase()) {
    return matches.map(({ 0: match, index }) => ({ 0: text.slice(index, index + match.length), index }));
  }

  // For each unit of the folded text, where the character begins and ends that it comes from.
  const starts: number[] = [];
  const ends: number[] = [];
  for (const { 0: character, index } of text.matchAll(CHARACTER)) {
    for (let unit = fold(character).length; unit > 0; unit--) {
      starts.push(index);
      ends.push(index + character.length);
    }
  }
  let end = 0;
  return matches.flatMap(({ 0: match, index }) => {
    const start = starts[index] ?? text.length;
    // Both matches of an "s" in "ß" are the same letter.
    if (start < end) return [];
    end = ends[index + match.length - 1] ?? start;
    return { 0: text.slice(start, end), index: start };
  });
}
