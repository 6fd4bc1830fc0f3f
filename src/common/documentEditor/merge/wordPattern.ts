/** Scripts that put no blanks between words are taken sign by sign. */
const LETTER =
  '(?:(?![\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}\\p{sc=Lao}\\p{sc=Khmr}\\p{sc=Mymr}])[\\p{L}\\p{M}\\p{N}_])';
const SIGN = '\\p{RI}{2}|[^\\s](?:[\\p{M}\\p{EMod}\\ufe0f]|\\u200d[^\\s])*';
/** A word, or a sign that stands for itself. */
export const WORD_PATTERN = `${LETTER}+|${SIGN}`;
