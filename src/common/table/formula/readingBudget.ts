import { FormulaError, type Value } from './formulaValues.ts';

/**
 * How many values all formulas of a table may read together. They are counted, not timed: every device has to show the
 * same. In the largest table, half of whose cells each look through a whole column, they read two thirds as many.
 */
const MAX_READ_VALUES = 10_000_000;
/** A long text takes as long as one more value for each of these. */
const CHARACTERS_PER_VALUE = 16;
/** Parsing a character of a formula takes as long as reading so many values. */
const VALUES_PER_FORMULA_CHARACTER = 4;

export const BEYOND_BUDGET = new FormulaError('#ERROR!', 'The formulas of this table read too many cells');

// Formulas are calculated without a pause, so there is only one table at a time.
let left = MAX_READ_VALUES;

export const startBudget = (remaining = MAX_READ_VALUES) => {
  left = remaining;
};
export const getBudget = () => left;

/** Answers whether so many values may still be read. */
export function trySpend(count: number) {
  left -= count;
  return left >= 0;
}

export function spend(count: number) {
  if (!trySpend(count)) throw BEYOND_BUDGET;
}

export const trySpendOnFormula = (formula: string) => trySpend(formula.length * VALUES_PER_FORMULA_CHARACTER);

const countText = (length: number) => Math.floor(length / CHARACTERS_PER_VALUE);
export const spendOnText = (length: number) => spend(countText(length));

/** Whoever takes a value up reads it once. What reads it again and again spends more by itself. */
export function spendOn(value: Value) {
  let count = 0;
  for (const line of Array.isArray(value) ? value : [[value]])
    for (const cell of line) count += typeof cell === 'string' ? 1 + countText(cell.length) : 1;
  spend(count);
  return value;
}
