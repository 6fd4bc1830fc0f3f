/** Scripts that put no blanks between words, for a class in a regular expression. */
export const UNSPACED_SCRIPTS = '\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}\\p{sc=Lao}\\p{sc=Khmr}\\p{sc=Mymr}';

/** Texts in these scripts are taken character by character. */
const LETTER = `(?:(?![${UNSPACED_SCRIPTS}])[\\p{L}\\p{M}\\p{N}_])`;
const CHARACTER = '\\p{RI}{2}|[^\\s](?:[\\p{M}\\p{EMod}\\ufe0f]|\\u200d[^\\s])*';
/** A word, or a character that stands for itself. */
export const WORD_PATTERN = `${LETTER}+|${CHARACTER}`;
