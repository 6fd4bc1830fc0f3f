import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';
import type { CellTypeName, TableCell, TableContent, TableData } from './tableTypes.ts';

export const getTableContent = (element: MaybeElement) => getContentField<TableContent>(element, 'tableContent');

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
