/*
 * Supplies the numeric functions of formulas as one table that maps each name to its signature
 * text and calculation. Most entries wrap a plain calculation, while small factories make the
 * families that differ in their rounding or in how they combine two numbers. A calculation raises
 * a formula error with `fail` where its input has no answer.
 */
import { toSignificant } from '../../cellTypes/tableInputNumberUtils.ts';
import { fail, getUnit, toInteger, toNumber, withUnit } from '../formulaValues.ts';
import { divide } from '../operators.ts';
import { define, type FormulaFunctions, getNumbers, keepingUnit, numeric } from './formulaFunction.ts';

/** Rounds the size of a number, so that -2.5 goes the way that 2.5 does. */
const toPlaces = (round: (size: number) => number) =>
  define('number, [places]', (value, places = 0) => {
    // Negative places make a scale below 1: 1234 with -2 places becomes 12.34, rounds to 12 and
    // returns as 1200.
    const [number, scale] = [toNumber(value), 10 ** toInteger(places)];
    return withUnit((Math.sign(number) * round(toSignificant(Math.abs(number) * scale))) / scale, getUnit(value));
  });

/**
 * The signed quotient is rounded, so FLOOR takes -7 with step 2 from -3.5 to -4 and gives -8. A
 * step of 0 gives 0 instead of a division by it.
 */
const toMultiple = (round: (steps: number) => number) =>
  keepingUnit('number, [step]', (number, step = 1) => (step === 0 ? 0 : round(toSignificant(number / step)) * step));

/** A multiple that has grown too large to hold leaves NaN as its rest, which ends the search as well as 0. */
const getGreatestDivisor = (a: number, b: number): number => (b ? getGreatestDivisor(b, a % b) : a);

const ofWholeNumbers = (combine: (a: number, b: number) => number) =>
  define('number, …', (...args) => {
    // Fractions go before the check, so -0.5 counts as 0 and passes.
    const numbers = getNumbers(...args).map(Math.trunc);
    if (numbers.some((number) => number < 0)) fail('#NUM!', 'A number is below 0');
    // The first number is also combined with itself, which changes neither a divisor nor a
    // multiple.
    return numbers.reduce(combine, numbers[0] ?? 0);
  });

/** Works without factorials, which soon get too large: the platform can hold none beyond that of 170. */
function countCombinations(number: number, chosen: number) {
  if (chosen < 0 || chosen > number) fail('#NUM!', 'The second number must lie between 0 and the first');
  const fewer = Math.min(chosen, number - chosen);
  let count = 1;
  // For 5 and 3, `fewer` is 2 and the count goes 1, 4, 10. Multiplying before dividing keeps each
  // step whole.
  for (let each = 1; each <= fewer && Number.isFinite(count); each++) count = (count * (number - fewer + each)) / each;
  return Math.round(count);
}

function getFactorial(number: number) {
  if (number < 0) fail('#NUM!', 'The number is below 0');
  let factorial = 1;
  // 0 and 1 skip the loop and give 1. Once the product is infinite, further steps cannot change
  // it.
  for (let each = 2; each <= number && Number.isFinite(factorial); each++) factorial *= each;
  return factorial;
}

/**
 * INT floors the signed number and TRUNC its size, so -2.5 gives -3 and -2. MOD follows the sign
 * of the divisor: -7 and 3 give 2. ATAN2 takes x first, unlike `Math.atan2`. LCM divides before it
 * multiplies, which keeps the numbers in between small.
 */
export const MATH_FUNCTIONS: FormulaFunctions = {
  ABS: keepingUnit('number', Math.abs),
  INT: keepingUnit('number', Math.floor),
  ROUND: toPlaces(Math.round),
  ROUNDUP: toPlaces(Math.ceil),
  ROUNDDOWN: toPlaces(Math.floor),
  TRUNC: toPlaces(Math.floor),
  CEILING: toMultiple(Math.ceil),
  FLOOR: toMultiple(Math.floor),
  MROUND: toMultiple(Math.round),
  MOD: numeric('dividend, divisor', (a, b) => a - b * Math.floor(divide(a, b))),
  QUOTIENT: numeric('dividend, divisor', (a, b) => Math.trunc(divide(a, b))),
  POWER: numeric('base, exponent', Math.pow),
  SQRT: numeric('number', Math.sqrt),
  SIGN: numeric('number', Math.sign),
  EXP: numeric('number', Math.exp),
  LN: numeric('number', Math.log),
  LOG: numeric('number, [base]', (number, base = 10) => divide(Math.log(number), Math.log(base))),
  LOG10: numeric('number', Math.log10),
  PI: numeric('', () => Math.PI),
  SIN: numeric('angle', Math.sin),
  COS: numeric('angle', Math.cos),
  TAN: numeric('angle', Math.tan),
  ASIN: numeric('number', Math.asin),
  ACOS: numeric('number', Math.acos),
  ATAN: numeric('number', Math.atan),
  DEGREES: numeric('angle', (angle) => (angle * 180) / Math.PI),
  RADIANS: numeric('angle', (angle) => (angle * Math.PI) / 180),
  ATAN2: numeric('x, y', (x, y) => (x === 0 && y === 0 ? fail('#DIV/0!') : Math.atan2(y, x))),
  GCD: ofWholeNumbers(getGreatestDivisor),
  LCM: ofWholeNumbers((a, b) => (a === 0 || b === 0 ? 0 : (a / getGreatestDivisor(a, b)) * b)),
  FACT: numeric('number', getFactorial),
  COMBIN: numeric('number, chosen', (number, chosen) => countCombinations(Math.trunc(number), Math.trunc(chosen))),
};
