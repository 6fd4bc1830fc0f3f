import type { CellDisplay } from './tableCellFormattingUtils.ts';
import type { TableData } from './tableTypes.ts';

/** The results live apart from the code that fills them: tables can be shown without loading the formula engine. */
export const calculatedTables = new WeakMap<TableData, { locale: string; cells: CellDisplay[][] }>();
