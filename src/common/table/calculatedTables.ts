import type { CellDisplay } from './tableCellFormattingUtils.ts';
import type { TableData } from './tableTypes.ts';

type CalculatedTable = {
  locale: string;
  cells: CellDisplay[][];
  /** The day for which the results hold, where a formula asks for it. */
  day?: number;
};

/** The results live apart from the code that fills them: tables can be shown without loading the formula engine. */
export const calculatedTables = new WeakMap<TableData, CalculatedTable>();
