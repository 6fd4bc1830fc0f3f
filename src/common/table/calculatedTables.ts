import type { CellDisplay } from './tableCellFormattingUtils.ts';
import type { TableData } from './tableTypes.ts';

/** Apart from the code that fills it, so that the tables on screen can be read without loading the formula engine. */
export const calculatedTables = new WeakMap<TableData, { locale: string; cells: CellDisplay[][] }>();
