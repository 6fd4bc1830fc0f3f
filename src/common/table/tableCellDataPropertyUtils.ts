import { isPlainObject, range } from 'es-toolkit';
import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';
import { TABLE_DEFAULT_COLUMN_WIDTH } from './tableConstants.ts';
import type { CellTypeName, TableCell, TableContent, TableData } from './tableTypes.ts';

export const getTableContent = (element: MaybeElement) => getContentField<TableContent>(element, 'tableContent');

const isText = (value: unknown) => typeof value === 'string';
const asList = <Item>(value: Item[] | null | undefined): Item[] => (Array.isArray(value) ? value : []);

const isCell = (cell: TableCell | null) =>
  isPlainObject(cell) &&
  isText(cell.value ?? '') &&
  (!cell.textStyle || (Array.isArray(cell.textStyle) && cell.textStyle.every(isText)));

/** Of a cell that nobody can read, only its text stays. */
function mendRow(stored: (TableCell | null)[]) {
  const cells = asList(stored);
  if (cells.every(isCell)) return cells as TableCell[];
  return cells.map((cell) => (cell && isCell(cell) ? cell : { value: isText(cell?.value) ? cell.value : null }));
}

/** The table with at least one cell, rows of equal length and a width for every column, whatever was stored. */
export function mendTable(stored: Partial<TableContent>): TableContent {
  const data = asList(stored.data).map(mendRow);
  const colWidthsGU = asList(stored.colWidthsGU);
  const columns = range(data.reduce((most, { length }) => Math.max(most, length), 1));
  const isWhole = data.length > 0 && [...data, colWidthsGU].every(({ length }) => length === columns.length);
  if (isWhole) return { data, colWidthsGU, ...(stored.lineIds && { lineIds: stored.lineIds }) };
  return {
    data: (data.length > 0 ? data : [[]]).map((cells) => columns.map((col) => cells[col] ?? { value: null })),
    colWidthsGU: columns.map((col) => colWidthsGU[col] ?? TABLE_DEFAULT_COLUMN_WIDTH),
  };
}

const NO_TABLE = {};
const mendedTables = new WeakMap<object, TableContent>();

/** The element's table, mended. It is the same object as long as the stored one is. */
export function readTable(element: MaybeElement): TableContent {
  const content = getTableContent(element);
  const stored = isPlainObject(content) ? content : NO_TABLE;
  const table = mendedTables.get(stored) ?? mendTable(stored);
  mendedTables.set(stored, table);
  return table;
}

export const getRowCount = (data?: unknown[][]) => data?.length ?? 0;
const getColumnCount = (data?: unknown[][]) => data?.[0]?.length ?? 0;

/** The number of rows and of columns, by axis. */
export const getTableSize = (data: TableData) => ({ row: getRowCount(data), col: getColumnCount(data) });

export const isFormula = (value: string | null | undefined): value is `=${string}` => !!value?.startsWith('=');
export const isFormulaCell = (cell?: TableCell) => isFormula(cell?.value);

export const getCellTypeName = (cell?: TableCell): CellTypeName => cell?.type?.name ?? 'AUTO';

export const isCellTypeCheckbox = (cell?: TableCell) => getCellTypeName(cell) === 'CHECKBOX';

export const isCellTypeNumeric = (name?: CellTypeName) =>
  name === 'NUMBER' || name === 'CURRENCY' || name === 'PERCENTAGE';
