import { isEqual } from 'es-toolkit';
import { createNewCellData } from './cellTypes/tableCellTypeUtils.ts';
import { type CellDisplay, withResultAsValue } from './tableCellFormattingUtils.ts';
import { type Bounds, boundsToRange, getSpanLength, type Span } from './tableCellSelectionUtils.ts';
import { updateCells } from './tableDataUtils.ts';
import { growTable, TABLE_MAX_SIZE } from './tableStructureUtils.ts';
import type { InputSettings, TableCell, TableContent } from './tableTypes.ts';

/** A cell, in quotes or bare, and what ends it. */
const CELL = /(?:"((?:[^"]|"")*)"|([^\t\r\n]*))(\t|\r\n|\n\r|\r|\n|$)/gy;

export function readTabSeparated(text: string): string[][] {
  const rows: string[][] = [[]];
  for (const [, quoted, bare, end] of text.matchAll(CELL)) {
    // Windows may hand back other line breaks than it was given.
    rows[rows.length - 1].push(quoted?.replaceAll('""', '"').replace(/\r\n?/g, '\n') ?? bare);
    if (!end) break;
    if (end !== '\t') rows.push([]);
  }
  return rows;
}

/** Text carries neither types nor looks, so the window remembers the cells whose text it gave to the clipboard. */
export type CopySource = { texts: string[][]; cells: TableCell[][] };

export function getCopySource(display: CellDisplay[][], { row, col }: Bounds): CopySource {
  const block = display.slice(row.first, row.last + 1).map((cells) => cells.slice(col.first, col.last + 1));
  return {
    texts: block.map((cells) => cells.map(({ text }) => text)),
    cells: block.map((cells) => cells.map(withResultAsValue)),
  };
}

/** Gives whole cells when the text is that of the last copy, else texts. */
export function readPastedBlock(text: string, copySource?: CopySource): (TableCell | string)[][] {
  const rows = readTabSeparated(text);
  if (copySource && isEqual(rows, copySource.texts)) return copySource.cells;
  // Spreadsheet programs end their last row with a line break.
  return rows.length > 1 && isEqual(rows.at(-1), ['']) ? rows.slice(0, -1) : rows;
}

/** The table grows to take the block, which is repeated over a larger selection. Nothing when it cannot grow so far. */
export function pasteBlock(
  content: TableContent,
  block: (TableCell | string)[][],
  selected: Bounds,
  settings: InputSettings,
) {
  const size = { row: block.length, col: block.reduce((widest, { length }) => Math.max(widest, length), 0) };
  const cover = (span: Span, count: number) => ({
    ...span,
    last: span.first + Math.max(count, getSpanLength(span)) - 1,
  });
  const area = { row: cover(selected.row, size.row), col: cover(selected.col, size.col) };
  if (area.row.last >= TABLE_MAX_SIZE.row || area.col.last >= TABLE_MAX_SIZE.col) return undefined;

  const range = boundsToRange(area);
  const grown = growTable(content, { row: area.row.last + 1, col: area.col.last + 1 });
  const pasted = updateCells(grown, [range], (cell, { row, col }) => {
    const entry = block[(row - area.row.first) % size.row][(col - area.col.first) % size.col] ?? '';
    return typeof entry === 'string' ? createNewCellData(cell, entry, settings) : entry;
  });
  return { content: pasted, range };
}
