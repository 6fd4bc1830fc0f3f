import type { CellCoords } from '../../tableTypes.ts';
import {
  fail,
  getUnit,
  isNumeric,
  type Scalar,
  toMatrix,
  toNumber,
  unlessError,
  type Value,
  withUnit,
} from '../formulaValues.ts';

type FormulaFunction = {
  /** The parameters as the user reads them. */
  parameters: string;
  takesCount: (count: number) => boolean;
  run: (...args: Value[]) => Value;
  /** Answers in place of the function where that asks for a cell's place, and not for what it holds. */
  readPlace?: (cell: CellCoords) => Value;
};

export type FormulaFunctions = Record<string, FormulaFunction>;

/** The parameters also say how many arguments there may be: "[x]" is optional, "…" repeats. */
export function define(parameters: string, run: FormulaFunction['run']): FormulaFunction {
  const names = parameters.split(', ').filter(Boolean);
  const least = names.filter((name) => !/[[…]/.test(name)).length;
  const most = names.includes('…') ? Number.POSITIVE_INFINITY : names.length;
  return { parameters, takesCount: (count) => count >= least && count <= most, run };
}

export const ofPlace = (readPlace: (cell: CellCoords) => Value): FormulaFunction => ({
  ...define('[cell]', (value) => {
    unlessError(value);
    return fail('#VALUE!', 'A cell is expected');
  }),
  readPlace,
});

export const numeric = (parameters: string, calculate: (...numbers: number[]) => number) =>
  define(parameters, (...args) => calculate(...args.map(toNumber)));

/** A rounded amount is still an amount. */
export const keepingUnit = (parameters: string, calculate: (...numbers: number[]) => number) =>
  define(parameters, (...args) => withUnit(calculate(...args.map(toNumber)), getUnit(args[0])));

export const getCells = (...args: Value[]): Scalar[] => args.flatMap((arg) => toMatrix(arg).flat());

/** Among cells only the numbers count; a value written into the formula itself has to be a number. */
export function getNumerics(args: Value[]) {
  const numerics: Value[] = [];
  for (const arg of args) {
    if (!Array.isArray(arg)) numerics.push(arg);
    // Loops, because a column of running totals gets here with a hundred thousand cells.
    else for (const line of arg) for (const cell of line) if (isNumeric(unlessError(cell))) numerics.push(cell);
  }
  return numerics;
}

export const getNumbers = (...args: Value[]) => getNumerics(args).map(toNumber);
