import { isNumeric, type Scalar, toMatrix, toNumber, unlessError, type Value } from '../formulaValues.ts';

type FormulaFunction = {
  /** As the user reads them. They also say how many arguments there may be: "[x]" is optional, "…" repeats. */
  parameters: string;
  run: (...args: Value[]) => Value;
};

export type FormulaFunctions = Record<string, FormulaFunction>;

export const define = (parameters: string, run: FormulaFunction['run']): FormulaFunction => ({ parameters, run });

export function takesArgumentCount({ parameters }: FormulaFunction, count: number) {
  const names = parameters.split(', ').filter(Boolean);
  const required = names.filter((name) => !/[[…]/.test(name));
  return count >= required.length && (count <= names.length || names.includes('…'));
}

export const getCells = (...args: Value[]): Scalar[] => args.flatMap((arg) => toMatrix(arg).flat());

/** Of cells only the numbers count; what is written into the formula itself has to be one. */
export const getNumerics = (args: Value[]) =>
  args.flatMap((arg) => (Array.isArray(arg) ? getCells(arg).map(unlessError).filter(isNumeric) : [arg]));

export const getNumbers = (...args: Value[]) => getNumerics(args).map(toNumber);
