// All sizes are in grid units.
import { range, sum } from 'es-toolkit';
import { getTableSize } from './tableCellDataPropertyUtils.ts';
import {
  TABLE_DEFAULT_COLUMN_WIDTH,
  TABLE_DEFAULT_ROW_HEIGHT,
  TABLE_MIN_COLUMN_WIDTH,
  TABLE_MIN_ROW_COUNT,
} from './tableConstants.ts';
import { insertLines, removeLines, snapWidths } from './tableStructureUtils.ts';
import type { TableAxis, TableCell, TableContent } from './tableTypes.ts';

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

/** Adds or removes lines at the end, but removes none that holds content. */
function changeLineCount(content: TableContent, axis: TableAxis, difference: number, least: number) {
  const count = getTableSize(content.data)[axis];
  const wanted = Math.max(count + difference, getLastFilledIndex(content, axis) + 1, least);
  return wanted < count
    ? removeLines(content, axis, range(wanted, count))
    : insertLines(content, axis, count, wanted - count);
}

/** The table after its corner was dragged so far: whole lines come and go, and columns that cannot go get narrower. */
export function resizeTable(content: TableContent, change: { width: number; height: number }): TableContent {
  const columnDif = Math.round(change.width / TABLE_DEFAULT_COLUMN_WIDTH);
  const rowDif = Math.round(change.height / TABLE_DEFAULT_ROW_HEIGHT);
  const resized = changeLineCount(changeLineCount(content, 'row', rowDif, TABLE_MIN_ROW_COUNT), 'col', columnDif, 1);

  const { colWidthsGU } = resized;
  const missing = sum(content.colWidthsGU) + change.width - sum(colWidthsGU);
  const isHeldUp = colWidthsGU.length > content.colWidthsGU.length + columnDif;
  if (!isHeldUp || missing >= 0) return resized;
  return { ...resized, colWidthsGU: snapWidths(getNewColumnWidths(colWidthsGU, TABLE_MIN_COLUMN_WIDTH, missing)) };
}
