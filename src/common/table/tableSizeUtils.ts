// All sizes are in grid units.
import { range, sum } from 'es-toolkit';
import { getTableSize } from './tableCellDataPropertyUtils.ts';
import { getEndCell, isWholeLines } from './tableCellSelectionUtils.ts';
import {
  TABLE_DEFAULT_COLUMN_WIDTH,
  TABLE_DEFAULT_ROW_HEIGHT,
  TABLE_MIN_COLUMN_WIDTH,
  TABLE_MIN_ROW_COUNT,
} from './tableConstants.ts';
import { insertLines, removeLines, snapWidths } from './tableStructureUtils.ts';
import type { CellSelectionRange, TableAxis, TableCell, TableContent } from './tableTypes.ts';

/** Shares a change of the table's width evenly. What a column at the minimum cannot give up, the others do. */
export function getNewColumnWidths(widths: number[], minimum: number, change: number): number[] {
  const result = [...widths];
  const narrowestFirst = range(widths.length).sort((a, b) => widths[a] - widths[b]);
  let left = change;
  for (const [done, col] of narrowestFirst.entries()) {
    result[col] = Math.max(minimum, widths[col] + left / (widths.length - done));
    left -= result[col] - widths[col];
  }
  return result;
}

/** The last of the columns gets a little more than its width, so that the table ends on a grid line. */
export function resizeColumns(content: TableContent, cols: number[], getWidth: (col: number) => number): TableContent {
  const widths = content.colWidthsGU.map((width, col) =>
    cols.includes(col) ? Math.max(getWidth(col), TABLE_MIN_COLUMN_WIDTH) : width,
  );
  const last = Math.max(...cols);
  const missing = Math.ceil(sum(widths) - 0.01) - sum(widths);
  return { ...content, colWidthsGU: snapWidths(widths.with(last, widths[last] + missing), last) };
}

function getLastFilledIndex({ data }: TableContent, axis: TableAxis) {
  const isFilled = ({ value }: TableCell) => value !== null;
  if (axis === 'row') return data.findLastIndex((cells) => cells.some(isFilled));
  return Math.max(...data.map((cells) => cells.findLastIndex(isFilled)));
}

/** How many lines there are up to the selection's end. Whole rows have no end among the columns, and the reverse. */
const countToEnd = (selected: CellSelectionRange, axis: TableAxis) =>
  isWholeLines(selected, axis === 'row' ? 'col' : 'row') ? 0 : getEndCell(selected)[axis] + 1;

/** Adds or removes lines at the end, but removes none that holds content, or `kept` of them. */
function changeLineCount(content: TableContent, axis: TableAxis, difference: number, kept: number) {
  const count = getTableSize(content.data)[axis];
  const wanted = Math.max(count + difference, getLastFilledIndex(content, axis) + 1, kept);
  return wanted < count
    ? removeLines(content, axis, range(wanted, count))
    : insertLines(content, axis, count, wanted - count);
}

/**
 * The table after its corner was dragged so far: whole lines come and go, and columns that cannot go get narrower. The cell
 * in which the selection ends stays, or the next key would write over another one.
 */
export function resizeTable(
  content: TableContent,
  change: { width: number; height: number },
  selected: CellSelectionRange = [0, 0, 0, 0],
): TableContent {
  const columnDif = Math.round(change.width / TABLE_DEFAULT_COLUMN_WIDTH);
  const rowDif = Math.round(change.height / TABLE_DEFAULT_ROW_HEIGHT);
  const leastRows = Math.max(TABLE_MIN_ROW_COUNT, countToEnd(selected, 'row'));
  const leastCols = Math.max(1, countToEnd(selected, 'col'));
  const resized = changeLineCount(changeLineCount(content, 'row', rowDif, leastRows), 'col', columnDif, leastCols);

  const { colWidthsGU } = resized;
  const missing = sum(content.colWidthsGU) + change.width - sum(colWidthsGU);
  const isHeldUp = colWidthsGU.length > content.colWidthsGU.length + columnDif;
  if (!isHeldUp || missing >= 0) return resized;
  return { ...resized, colWidthsGU: snapWidths(getNewColumnWidths(colWidthsGU, TABLE_MIN_COLUMN_WIDTH, missing)) };
}
