/*
 * Builds the cells and column widths that a new table starts with. The data takes two steps: a
 * grid of empty cells, then a copy whose first row gets the header look.
 */
import { cloneDeep, round } from 'es-toolkit';
import { ELEMENT_DEFAULT_WIDTH } from '../elements/elementConstants.ts';
import { TABLE_DEFAULT_COLUMN_COUNT, TABLE_DEFAULT_ROW_COUNT, TABLE_HEADER_BACKGROUND } from './tableConstants.ts';
import type { TableCell } from './tableTypes.ts';

export const createTableCellEntry = (): TableCell => ({ value: null });

const createEmptyRowEntries = (count: number) => Array.from({ length: count }, createTableCellEntry);

const createEmptyTableEntries = (rows: number, columns: number) =>
  Array.from({ length: rows }, () => createEmptyRowEntries(columns));

/**
 * The cell is spread last, so a text style or background that it already has wins over the
 * header's.
 */
const asHeaderCell = (cell: TableCell): TableCell => ({
  textStyle: ['BOLD'],
  background: TABLE_HEADER_BACKGROUND,
  ...cell,
});

/** A copy of the data whose first row looks like a header. */
const applyInitialCellValues = (data: TableCell[][]) =>
  cloneDeep(data).map((row, index) => (index === 0 ? row.map(asHeaderCell) : row));

export const getInitialTableData = () =>
  applyInitialCellValues(createEmptyTableEntries(TABLE_DEFAULT_ROW_COUNT, TABLE_DEFAULT_COLUMN_COUNT));

/** The default element width split evenly; the last column takes what the rounding leaves. */
export function getInitialTableColWidthsGU(): number[] {
  const width = round(ELEMENT_DEFAULT_WIDTH / TABLE_DEFAULT_COLUMN_COUNT, 1);
  const leading = Array.from({ length: TABLE_DEFAULT_COLUMN_COUNT - 1 }, () => width);
  // If 20 units went to 3 columns, the first two would get 6.7 each and the last 20 - 13.4 = 6.6.
  return [...leading, ELEMENT_DEFAULT_WIDTH - width * leading.length];
}
