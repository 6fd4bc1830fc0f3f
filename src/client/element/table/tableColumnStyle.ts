// All sizes are in grid units.
import { sum } from 'es-toolkit';
import type { CSSProperties } from 'react';
import type { CellDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { TABLE_MIN_COLUMN_WIDTH } from '#common/table/tableConstants.ts';

/** With the space after a word, which a cell keeps. */
const CELL_PADDING = 2.8;

/** Near enough: a digit is wider than most letters, and much wider than a separator. */
const getWordWidth = (word: string) =>
  0.9 * word.length - 0.2 * (word.match(/\p{Ll}/gu)?.length ?? 0) - 0.4 * (word.match(/[.,:/]/g)?.length ?? 0);

/** So that no word or number breaks in the middle. A text that has long ones gets no more than its column's own width. */
const getNeededWidth = ({ text, format }: CellDisplay, width: number) => {
  const needed = CELL_PADDING + Math.max(...text.split(/[ \n]/).map(getWordWidth));
  return format ? needed : Math.min(needed, width);
};

/** By the cells of a row, which an edit elsewhere leaves as they are. */
const neededWidths = new WeakMap<CellDisplay[], { widths: number[]; needed: number[] }>();

function getNeededWidths(cells: CellDisplay[], widths: number[]) {
  const known = neededWidths.get(cells);
  if (known?.widths === widths) return known.needed;
  const needed = cells.map((cell, col) => getNeededWidth(cell, widths[col]));
  neededWidths.set(cells, { widths, needed });
  return needed;
}

/** Columns share the width as they were set, but one gives what it can spare to a number beside it. */
export function getColumnStyle(rows: CellDisplay[][], widths: number[]) {
  const needed = rows
    .map((cells) => getNeededWidths(cells, widths))
    .reduce(
      (most, row) => most.map((width, col) => Math.max(width, row[col])),
      widths.map(() => TABLE_MIN_COLUMN_WIDTH),
    );
  const least = sum(needed);
  // In a table too narrow for all of them, no column has a claim.
  const hasRoom = `(100% - ${least - 0.1}rem) * 9999`;
  return {
    '--columns': widths
      .map((width, col) => `minmax(clamp(0rem, ${hasRoom}, ${needed[col]}rem), ${Number(width)}fr)`)
      .join(' '),
    '--natural-width': `${sum(widths)}rem`,
    '--least-width': `${least}rem`,
  } as CSSProperties;
}
