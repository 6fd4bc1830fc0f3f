/*
 * Provides truth values, choices between results, and questions about the kind of a value.
 * Functions that choose hand back the chosen argument unchanged, while AND, OR and XOR flatten
 * their arguments into cells and combine those that can count as conditions. IFS and SWITCH share
 * chooseCase and differ only in how a case is recognised.
 */
import { chunk } from 'es-toolkit';
import {
  compare,
  fail,
  isError,
  isNumeric,
  type Scalar,
  toBoolean,
  toInteger,
  toScalar,
  type Value,
} from '../formulaValues.ts';
import { define, type FormulaFunctions, getCells } from './formulaFunction.ts';

const ofConditions = (combine: (conditions: boolean[]) => boolean) =>
  define('condition, …', (...args) => {
    // Empty cells and texts are left out, not taken as false; if nothing remains, the result is an
    // error.
    const conditions = getCells(...args).filter((cell) => cell !== null && typeof cell !== 'string');
    return conditions.length > 0 ? combine(conditions.map(toBoolean)) : fail('#VALUE!');
  });

/**
 * Uses toScalar without unlessError, since ISERROR and ISNA have to see the error itself.
 */
const test = (holds: (value: Scalar) => boolean) => define('value', (value) => holds(toScalar(value)));

const isMissing = (value: Scalar) => isError(value) && value.code === '#N/A';

/** Cases and their results come in turn; one that is left over at the end is the result for all other cases. */
function chooseCase(cases: Value[], isChosen: (value: Value) => boolean) {
  // The first fitting case wins. SWITCH(3,1,"a",2,"b","c") makes the pairs (1,"a"), (2,"b") and
  // ("c"); the single one fits without a test, so the result is "c".
  const chosen = chunk(cases, 2).find((pair) => pair.length === 1 || isChosen(pair[0]));
  // The last item is the result in a full pair and the fallback in a single one.
  return chosen ? chosen[chosen.length - 1] : fail('#N/A');
}

/**
 * ISODD compares with 0, not 1, because the remainder of a negative odd number is -1. CHOOSE at
 * position 0 reads index -1, finds undefined and fails.
 */
export const LOGIC_FUNCTIONS: FormulaFunctions = {
  TRUE: define('', () => true),
  FALSE: define('', () => false),
  IF: define('condition, then, [otherwise]', (condition, then, otherwise = false) =>
    toBoolean(condition) ? then : otherwise,
  ),
  IFS: define('condition, value, …', (...cases) => chooseCase(cases, toBoolean)),
  SWITCH: define('value, case, result, …', (value, ...cases) =>
    chooseCase(cases, (each) => compare(value, each) === 0),
  ),
  CHOOSE: define('position, value, …', (position, ...values) => values[toInteger(position) - 1] ?? fail('#NUM!')),
  IFERROR: define('value, fallback', (value, fallback) => (isError(toScalar(value)) ? fallback : value)),
  IFNA: define('value, fallback', (value, fallback) => (isMissing(toScalar(value)) ? fallback : value)),
  AND: ofConditions((conditions) => conditions.every(Boolean)),
  OR: ofConditions((conditions) => conditions.some(Boolean)),
  XOR: ofConditions((conditions) => conditions.filter(Boolean).length % 2 === 1),
  NOT: define('condition', (condition) => !toBoolean(condition)),
  NA: define('', () => fail('#N/A')),
  ISBLANK: test((value) => value === null),
  ISNUMBER: test(isNumeric),
  ISTEXT: test((value) => typeof value === 'string'),
  ISLOGICAL: test((value) => typeof value === 'boolean'),
  ISERROR: test(isError),
  ISNA: test(isMissing),
  ISEVEN: test((value) => toInteger(value) % 2 === 0),
  ISODD: test((value) => toInteger(value) % 2 !== 0),
};
