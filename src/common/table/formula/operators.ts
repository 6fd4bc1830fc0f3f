/*
 * Carries out the operators of formulas, with one table for those between two operands and one for
 * those with a single operand. Arithmetic turns both operands into numbers, calculates, and then
 * derives the unit of the result from the units of the operands. Comparisons reduce `compare` to a
 * boolean. The division and the joining of texts are also used by the formula functions.
 */
import {
  checkTextLength,
  compare,
  fail,
  getUnit,
  isDateUnit,
  isTimeUnit,
  type Scalar,
  toNumber,
  toText,
  type Unit,
  unlessError,
  type Value,
  withUnit,
} from './formulaValues.ts';
import type { BinaryOperator, UnaryOperator } from './parseFormula.ts';

/**
 * Division by 0 becomes a formula error here, where the platform would give Infinity or NaN.
 */
export const divide = (dividend: number, divisor: number) => (divisor === 0 ? fail('#DIV/0!') : dividend / divisor);

function getSumUnit(a?: Unit, b?: Unit): Unit | undefined {
  // Puts a date first, whichever side it stood on, so that one rule serves both orders.
  const [date, other] = isDateUnit(b) ? [b, a] : [a, b];
  if (isDateUnit(date)) return isTimeUnit(other) ? { kind: 'dateTime' } : date;
  // A duration plus a time of day is a time of day. In the other order, the last line keeps the
  // unit of `a`.
  if (isTimeUnit(a) && b?.kind === 'time') return b;
  // 1 + 20% is a factor, not 120%.
  if ((a?.kind === 'percent') !== (b?.kind === 'percent')) return a?.kind === 'percent' ? b : a;
  return a ?? b;
}

/** Between two dates lies a number of days, and between two times a duration. */
function getDifferenceUnit(a?: Unit, b?: Unit): Unit | undefined {
  if (isDateUnit(b)) return undefined;
  return isTimeUnit(a) && b?.kind === 'time' ? { kind: 'duration' } : getSumUnit(a, b);
}

/**
 * Only a currency outlasts a multiplication, so 20% of an amount is an amount.
 */
const getProductUnit = (...units: (Unit | undefined)[]) => units.find((unit) => unit?.kind === 'currency');

/**
 * Equal kinds cancel out: an amount divided by an amount is a plain number, but divided by 2 it
 * remains an amount.
 */
const getQuotientUnit = (a?: Unit, b?: Unit) => (isDateUnit(a) || a?.kind === b?.kind ? undefined : a);

/**
 * Without `getResultUnit`, as for "^", the result has no unit.
 */
const arithmetic =
  (calculate: (a: number, b: number) => number, getResultUnit?: (a?: Unit, b?: Unit) => Unit | undefined) =>
  (left: Value, right: Value) =>
    withUnit(calculate(toNumber(left), toNumber(right)), getResultUnit?.(getUnit(left), getUnit(right)));

const comparison = (holds: (order: number) => boolean) => (left: Value, right: Value) => holds(compare(left, right));

export function joinTexts(texts: string[], separator = '') {
  // The length is checked before joining, so that a text that is too long is never built.
  checkTextLength(texts.reduce((length, text) => length + text.length + separator.length, 0));
  return texts.join(separator);
}

export const BINARY_OPERATIONS: Record<BinaryOperator, (left: Value, right: Value) => Scalar> = {
  '+': arithmetic((a, b) => a + b, getSumUnit),
  '-': arithmetic((a, b) => a - b, getDifferenceUnit),
  '*': arithmetic((a, b) => a * b, getProductUnit),
  '/': arithmetic(divide, getQuotientUnit),
  '^': arithmetic((a, b) => a ** b),
  '&': (left, right) => joinTexts([toText(left), toText(right)]),
  '=': comparison((order) => order === 0),
  '<>': comparison((order) => order !== 0),
  '<': comparison((order) => order < 0),
  '>': comparison((order) => order > 0),
  '<=': comparison((order) => order <= 0),
  '>=': comparison((order) => order >= 0),
};

/**
 * "%" stores 50% as 0.5 and marks it as a percentage, and "-" keeps the unit of its operand.
 */
export const UNARY_OPERATIONS: Record<UnaryOperator, (operand: Value) => Scalar> = {
  '+': unlessError,
  '-': (operand) => withUnit(-toNumber(operand), getUnit(operand)),
  '%': (operand) => withUnit(toNumber(operand) / 100, { kind: 'percent' }),
};
