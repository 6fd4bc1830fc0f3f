// An edit sends the whole table. With it goes the table that it was made on, so that the service can tell what was
// edited from what is merely out of date.
import { isEqualJson } from '../utils/equality.ts';
import { createTableCellEntry } from './tableInitialisationUtils.ts';
import { getLineIds, indexIds } from './tableLineIds.ts';
import type { LineIds, TableBase, TableCell, TableContent } from './tableTypes.ts';

/** The table's cells in another order of lines; nothing where it has none. */
export function arrangeCells(table: TableContent, order: LineIds): (TableCell | undefined)[][] {
  const own = getLineIds(table);
  const [rows, cols] = [indexIds(own.row), indexIds(own.col)];
  return order.row.map((rowId) => {
    const cells: TableCell[] | undefined = table.data[rows.get(rowId) ?? -1];
    return order.col.map((colId) => cells?.[cols.get(colId) ?? -1]);
  });
}

export function packBase(base: TableContent, edited: TableContent): TableBase {
  const lineIds = getLineIds(base);
  const kept = arrangeCells(edited, lineIds);
  const cells = base.data.flatMap((line, row) =>
    line.flatMap((cell, col) => (isEqualJson(cell, kept[row][col]) ? [] : [{ row, col, cell }])),
  );
  return { lineIds, colWidthsGU: base.colWidthsGU, cells };
}

export function unpackBase({ lineIds, colWidthsGU, cells }: TableBase, edited: TableContent): TableContent {
  const replaced = new Map(cells.map(({ row, col, cell }) => [`${row}:${col}`, cell]));
  const data = arrangeCells(edited, lineIds).map((line, row) =>
    line.map((cell, col) => replaced.get(`${row}:${col}`) ?? cell ?? createTableCellEntry()),
  );
  return { data, colWidthsGU, lineIds };
}
