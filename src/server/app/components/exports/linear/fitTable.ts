import { sum, sumBy, zipWith } from 'es-toolkit';
import type { TableBlock } from './blocks.ts';

/** Nobody reads a table in smaller type, and its words break. */
const MIN_TYPE_SIZE = 3;
/** Longer words are addresses and the like, which may break. */
const MAX_WORD_LENGTH = 24;
/** The widths of letters as shares of the type size, generous because the fonts differ. */
const LETTER_WIDTHS: [letters: RegExp, width: number][] = [
  [/[.,:;'’|!iljt]/, 0.35],
  [/[mwMW%@]/, 0.95],
  [/./s, 0.66],
];
/** In points. */
const BORDER = 0.5;
/** The room at each side of a cell, also as a share of the type size. */
export const CELL_PADDING = 0.5;

/** The blanks within an amount, as in "1 234,50 €", are no ends. */
const WORD_END = /[^\S\u00a0\u202f]+|(?<=[-\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}])/u;

const measureLetter = (letter: string) => LETTER_WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? 1;

const measureWord = (word: string) => (word.length > MAX_WORD_LENGTH ? 0 : sumBy([...word], measureLetter));

/** The widths of the columns in which no word breaks, as shares of the type size. */
const getLeastWidths = ({ rows, widths }: TableBlock) =>
  widths.map((_, column) => {
    const words = rows.flatMap((row) => row[column]?.text.split(WORD_END) ?? []);
    return Math.max(1, ...words.map(measureWord)) + 2 * CELL_PADDING;
  });

/**
 * The widths of the columns in points, and a type size at which no number is cut in two. The proportions are those of
 * the board, as far as each column has room for its longest word.
 */
export function fitTable(table: TableBlock, width: number, typeSize: number) {
  const shares = getLeastWidths(table);
  const fitting = (width - BORDER * shares.length) / sum(shares);
  const size = Math.max(MIN_TYPE_SIZE, Math.min(typeSize, fitting));
  const least = shares.map((share) => share * Math.min(size, fitting) + BORDER);

  const unit = width / sum(table.widths);
  const wanted = zipWith(table.widths, least, (share, min) => Math.max(share * unit, min));
  const room = sum(wanted) - sum(least);
  const cut = room > 0 ? (sum(wanted) - width) / room : 0;
  return { typeSize: size, widths: zipWith(wanted, least, (wide, min) => wide - cut * (wide - min)) };
}
