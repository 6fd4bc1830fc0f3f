import type { TableCell } from './tableTypes.ts';

/** Reads each cell once: an edit leaves most cells the objects that they were, and none is ever changed in place. */
export function rememberPerCell<Result>(read: (cell: TableCell, locale: string) => Result) {
  const memory = new WeakMap<TableCell, { locale: string; result: Result }>();
  return (cell: TableCell, locale: string): Result => {
    const known = memory.get(cell);
    if (known?.locale === locale) return known.result;
    const result = read(cell, locale);
    memory.set(cell, { locale, result });
    return result;
  };
}
