// An edit of a table travels as two excerpts: of the table that it was made on, and of the one that it has led to.
import { difference } from 'es-toolkit';
import { isEqualJson } from '../utils/equality.ts';
import { createTableCellEntry } from './tableInitialisationUtils.ts';
import { getLineIds, indexIds } from './tableLineIds.ts';
import type {
  CellCoords,
  LineIds,
  TableAxis,
  TableCell,
  TableContent,
  TableData,
  TableEdit,
  TableExcerpt,
} from './tableTypes.ts';

/** The table's cells in another order of lines. A line that the table does not have gets empty cells. */
export function arrangeCells(table: TableContent, order: LineIds): TableData {
  const own = getLineIds(table);
  if (isEqualJson(own, order)) return table.data;
  const [rows, cols] = [indexIds(own.row), indexIds(own.col)];
  return order.row.map((rowId) => {
    const cells: TableCell[] | undefined = table.data[rows.get(rowId) ?? -1];
    return order.col.map((colId) => cells?.[cols.get(colId) ?? -1] ?? createTableCellEntry());
  });
}

/** The table's cells that the other one does not have, or has differently. */
export function takeExcerpt(table: TableContent, other: TableContent): TableExcerpt {
  const lineIds = getLineIds(table);
  const others = arrangeCells(other, lineIds);
  const cells = table.data.flatMap((line, row) =>
    line === others[row]
      ? []
      : line.flatMap((cell, col) => (isEqualJson(cell, others[row][col]) ? [] : [{ row, col, cell }])),
  );
  return { lineIds, colWidthsGU: table.colWidthsGU, cells };
}

export const AXES: TableAxis[] = ['row', 'col'];

/** The lines that the other table does not have. */
export function getNewLineIds(table: TableContent, other: TableContent): LineIds {
  const [ids, others] = [getLineIds(table), getLineIds(other)];
  return { row: difference(ids.row, others.row), col: difference(ids.col, others.col) };
}

/** Whether the table has missed how lines were put in. What stands in them is not in the excerpt. */
export function lacksLines(table: TableContent, { lineIds, newLineIds }: TableExcerpt) {
  const own = getLineIds(table);
  return (
    !!newLineIds &&
    AXES.some((axis) => difference(lineIds[axis], own[axis]).some((id) => !newLineIds[axis].includes(id)))
  );
}

const completedTables = new WeakMap<TableExcerpt, { rest: TableContent; table: TableContent }>();

/** The excerpt's table, with all that is not in the excerpt from another state of that table. */
export function completeExcerpt(excerpt: TableExcerpt, rest: TableContent): TableContent {
  const known = completedTables.get(excerpt);
  if (known?.rest === rest) return known.table;

  const { lineIds, colWidthsGU, cells } = excerpt;
  const data = [...arrangeCells(rest, lineIds)];
  for (const { row, col, cell } of cells) {
    if (data[row]?.[col]) data[row] = data[row].with(col, cell);
  }
  const order = isEqualJson(lineIds, getLineIds(rest)) ? rest.lineIds : lineIds;
  const table = { data, colWidthsGU, ...(order && { lineIds: order }) };
  completedTables.set(excerpt, { rest, table });
  return table;
}

/** The table as it was last put together here. Where it never was, all that is not in the excerpt is empty. */
export const getCompletedTable = (excerpt: TableExcerpt) =>
  completedTables.get(excerpt)?.table ?? completeExcerpt(excerpt, { data: [], colWidthsGU: [] });

export const describeTableEdit = (base: TableContent, edited: TableContent): TableEdit => ({
  tableBase: takeExcerpt(base, edited),
  tableEdit: takeExcerpt(edited, base),
});

/** A cell by the ids of its lines. */
export const nameCell = (lineIds: LineIds, { row, col }: CellCoords) => `${lineIds.row[row]}:${lineIds.col[col]}`;

/** Which cells of the table an excerpt holds. */
export const getCellNames = ({ lineIds, cells }: TableExcerpt) => cells.map((cell) => nameCell(lineIds, cell));

/** What an edit has written into rows and columns that somebody has removed from the table meanwhile. */
export function getStrayCells({ tableBase, tableEdit }: TableEdit, table: TableContent) {
  const own = getLineIds(table);
  const getRemoved = (axis: TableAxis) => new Set(difference(tableBase.lineIds[axis], own[axis]));
  const [rows, cols] = [getRemoved('row'), getRemoved('col')];
  const { lineIds, cells } = tableEdit;
  return cells.filter(({ row, col }) => rows.has(lineIds.row[row]) || cols.has(lineIds.col[col]));
}
