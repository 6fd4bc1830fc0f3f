import { clamp, isEqual, range, uniqBy } from 'es-toolkit';
import type { CellCoords, CellSelectionRange, TableAxis } from './tableTypes.ts';

/** Stands for the header in the start of a range. */
const HEADER_INDEX = -1;

/** Neighbouring rows or columns, both ends included. */
export type Span = { first: number; last: number };
export type Bounds = Record<TableAxis, Span>;

const toSpan = (a: number, b: number): Span => ({ first: Math.max(0, Math.min(a, b)), last: Math.max(0, a, b) });
export const getSpanLength = ({ first, last }: Span) => last - first + 1;
export const getSpanIndexes = ({ first, last }: Span) => range(first, last + 1);
export const isInSpan = ({ first, last }: Span, index: number) => first <= index && index <= last;

export const getBounds = ([startRow, startCol, endRow, endCol]: CellSelectionRange): Bounds => ({
  row: toSpan(startRow, endRow),
  col: toSpan(startCol, endCol),
});

export const boundsToRange = ({ row, col }: Bounds): CellSelectionRange => [row.first, col.first, row.last, col.last];

export const toRange = (start: CellCoords, end = start): CellSelectionRange => [start.row, start.col, end.row, end.col];

export const getStartCell = ([row, col]: CellSelectionRange): CellCoords => ({
  row: Math.max(0, row),
  col: Math.max(0, col),
});

export const getEndCell = ([, , row, col]: CellSelectionRange): CellCoords => ({ row, col });

/** The range that was selected last. */
export const getCurrentRange = (ranges: CellSelectionRange[]) => ranges[ranges.length - 1];

export const isInBounds = (bounds: Bounds, { row, col }: CellCoords) =>
  isInSpan(bounds.row, row) && isInSpan(bounds.col, col);

/** Whether the range was made on the headers of rows, or on those of columns. */
export const isWholeLines = ([row, col]: CellSelectionRange, axis: TableAxis) =>
  (axis === 'col' ? row : col) === HEADER_INDEX;

export const getWholeLinesRange = (axis: TableAxis, from: number, to: number, size: CellCoords): CellSelectionRange =>
  axis === 'col' ? [HEADER_INDEX, from, size.row - 1, to] : [from, HEADER_INDEX, to, size.col - 1];

export function getSelectedCells(ranges: CellSelectionRange[]): CellCoords[] {
  const cells = ranges
    .map(getBounds)
    .flatMap((bounds) =>
      getSpanIndexes(bounds.row).flatMap((row) => getSpanIndexes(bounds.col).map((col) => ({ row, col }))),
    );
  return uniqBy(cells, ({ row, col }) => `${row}:${col}`);
}

export const isSingleCellSelection = (ranges: CellSelectionRange[]) =>
  ranges.length === 1 && Object.values(getBounds(ranges[0])).every((span) => getSpanLength(span) === 1);

/** Brings a range into a table that may have shrunk since it was selected. */
export function fitRange(
  [startRow, startCol, endRow, endCol]: CellSelectionRange,
  size: CellCoords,
): CellSelectionRange {
  const fit = (start: number, end: number, count: number) =>
    start === HEADER_INDEX ? [start, count - 1] : [clamp(start, 0, count - 1), clamp(end, 0, count - 1)];
  const rows = fit(startRow, endRow, size.row);
  const cols = fit(startCol, endCol, size.col);
  return [rows[0], cols[0], rows[1], cols[1]];
}

const intersectSpans = (a: Span, b: Span): Span => ({
  first: Math.max(a.first, b.first),
  last: Math.min(a.last, b.last),
});

const hasCells = ({ row, col }: Bounds) => getSpanLength(row) > 0 && getSpanLength(col) > 0;

export function intersectBounds(a: Bounds, b: Bounds): Bounds | undefined {
  const shared = { row: intersectSpans(a.row, b.row), col: intersectSpans(a.col, b.col) };
  return hasCells(shared) ? shared : undefined;
}

function subtractRange(from: CellSelectionRange, taken: CellSelectionRange): CellSelectionRange[] {
  const { row, col } = getBounds(from);
  const hole = intersectBounds({ row, col }, getBounds(taken));
  if (!hole) return [from];
  const around = [
    { row: { ...row, last: hole.row.first - 1 }, col },
    { row: hole.row, col: { ...col, last: hole.col.first - 1 } },
    { row: hole.row, col: { ...col, first: hole.col.last + 1 } },
    { row: { ...row, first: hole.row.last + 1 }, col },
  ];
  return around.filter(hasCells).map(boundsToRange);
}

/** Adds a range to a selection, or takes it out where it was selected already. Some cell always stays selected. */
export function toggleRange(ranges: CellSelectionRange[], toggled: CellSelectionRange): CellSelectionRange[] {
  const left = ranges.flatMap((each) => subtractRange(each, toggled));
  return isEqual(left, ranges) || left.length === 0 ? [...left, toggled] : left;
}
