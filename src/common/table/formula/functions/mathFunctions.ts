import { sum } from 'es-toolkit';
import { toSignificant } from '../../cellTypes/tableInputNumberUtils.ts';
import { getUnit, toInteger, toNumber, withUnit } from '../formulaValues.ts';
import { divide } from '../operators.ts';
import { define, type FormulaFunctions, getNumbers } from './formulaFunction.ts';

const numeric = (parameters: string, calculate: (...numbers: number[]) => number) =>
  define(parameters, (...args) => calculate(...args.map(toNumber)));

/** A rounded amount is still an amount. */
const keepingUnit = (parameters: string, calculate: (...numbers: number[]) => number) =>
  define(parameters, (...args) => withUnit(calculate(...args.map(toNumber)), getUnit(args[0])));

/** Rounds the size of a number, so that -2.5 goes the way that 2.5 does. */
const toPlaces = (round: (size: number) => number) =>
  define('number, [places]', (value, places = 0) => {
    const [number, scale] = [toNumber(value), 10 ** toInteger(places)];
    return withUnit((Math.sign(number) * round(toSignificant(Math.abs(number) * scale))) / scale, getUnit(value));
  });

const toMultiple = (round: (steps: number) => number) =>
  keepingUnit('number, [step]', (number, step = 1) => (step === 0 ? 0 : round(toSignificant(number / step)) * step));

/** What equal payments of 1 have grown to after the last period. Those at the start of a period grow in it, too. */
function getAnnuity(rate: number, periods: number, isAtStart: number) {
  const annuity = rate === 0 ? periods : ((1 + rate) ** periods - 1) / rate;
  return isAtStart ? annuity * (1 + rate) : annuity;
}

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
  PMT: numeric(
    'rate, periods, present value, [future value], [at start]',
    (rate, periods, present, future = 0, isAtStart = 0) =>
      divide(-(present * (1 + rate) ** periods + future), getAnnuity(rate, periods, isAtStart)),
  ),
  FV: numeric(
    'rate, periods, payment, [present value], [at start]',
    (rate, periods, payment, present = 0, isAtStart = 0) =>
      -(present * (1 + rate) ** periods + payment * getAnnuity(rate, periods, isAtStart)),
  ),
  PV: numeric(
    'rate, periods, payment, [future value], [at start]',
    (rate, periods, payment, future = 0, isAtStart = 0) =>
      divide(-(future + payment * getAnnuity(rate, periods, isAtStart)), (1 + rate) ** periods),
  ),
  NPV: define('rate, value, …', (rate, ...values) =>
    sum(getNumbers(...values).map((value, index) => divide(value, (1 + toNumber(rate)) ** (index + 1)))),
  ),
};
