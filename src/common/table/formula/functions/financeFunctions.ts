/*
 * Calculates loans, savings and returns, with money received and money paid carrying opposite
 * signs. Payment, interest and future value all rest on getAnnuity, so a change there reaches
 * every function built on them. Rates without a closed formula are found by findRate, which
 * searches for a change of sign in a value function, charging the reading budget for each trial.
 */
import { sum } from 'es-toolkit';
import { fail, toNumber, withUnit } from '../formulaValues.ts';
import { divide } from '../operators.ts';
import { spend } from '../readingBudget.ts';
import { define, type FormulaFunctions, getNumbers, keepingUnit, numeric } from './formulaFunction.ts';

/** What equal payments of 1 have grown to after the last period. Those at the start of a period grow in it, too. */
function getAnnuity(rate: number, periods: number, isAtStart: number) {
  // At rate 0 the formula would divide 0 by 0. Otherwise expm1 and log1p keep the digits that
  // subtracting 1 would lose at tiny rates. For 10% and 3 periods: 0.331 / 0.1 = 3.31, which is 1
  // + 1.1 + 1.21.
  const annuity = rate === 0 ? periods : Math.expm1(periods * Math.log1p(rate)) / rate;
  return isAtStart ? annuity * (1 + rate) : annuity;
}

const getPayment = (rate: number, periods: number, present: number, future = 0, isAtStart = 0) =>
  divide(-(present * (1 + rate) ** periods + future), getAnnuity(rate, periods, isAtStart));

const getFutureValue = (rate: number, periods: number, payment: number, present = 0, isAtStart = 0) =>
  -(present * (1 + rate) ** periods + payment * getAnnuity(rate, periods, isAtStart));

/** The part of a payment that pays for the money lent. */
function getInterest(rate: number, period: number, periods: number, present: number, future = 0, isAtStart = 0) {
  if (period < 1 || period > periods) fail('#NUM!', 'The period must lie between 1 and the number of periods');
  // A payment made at the very start comes before any interest has arisen.
  if (isAtStart && period === 1) return 0;
  const payment = getPayment(rate, periods, present, future, isAtStart);
  // Interest is due on the balance after the earlier payments. The balance already has the sign of
  // a payment: 8000 lent at 10%/12 gives -8000 * 0.00833 = -66.67 for period 1.
  const interest = getFutureValue(rate, period - 1, payment, present, isAtStart) * rate;
  // With payments at the start, that balance has already grown through the previous period; the
  // division takes this growth out again.
  return isAtStart ? interest / (1 + rate) : interest;
}

function getPeriodCount(rate: number, payment: number, present: number, future = 0, isAtStart = 0) {
  if (rate === 0) return divide(-(present + future), payment);
  // Solves the future value equation for the growth factor. For 1%, -100 and -1000, perRate is
  // -10000, the factor 10000 / 11000, and the count of periods -9.58.
  const perRate = (payment * (isAtStart ? 1 + rate : 1)) / rate;
  return Math.log(divide(perRate - future, perRate + present)) / Math.log1p(rate);
}

function getPresentValue(rate: number, values: number[]) {
  spend(values.length);
  // The first value is discounted by one whole period, too.
  return sum(values.map((value, index) => divide(value, (1 + rate) ** (index + 1))));
}

const SEARCH_STEP = 0.01;
/** The search for a rate ends at growth by a factor of about 20,000 in one period, or at the loss of as much. */
const SEARCH_END = 10;
const HALVINGS = 100;

/** The rate next to the guess at which the value is zero, on a scale that makes a rate of -100% infinitely far. */
function findRate(getValue: (rate: number) => number, guess: number) {
  function getAt(place: number) {
    spend(1);
    return getValue(Math.expm1(place));
  }
  const start = Math.log1p(guess);
  const isUp = getAt(start) > 0;
  // Only the sign matters, and a value of exactly 0 counts as not positive.
  const differs = (place: number) => getAt(place) > 0 !== isUp;

  let [near, far] = [0, SEARCH_STEP];
  // Looks in both directions at once, in steps that grow by 10%, so the change of sign nearest to
  // the guess is met first.
  while (far < SEARCH_END && !differs(start + far) && !differs(start - far)) [near, far] = [far, far * 1.1];
  if (!(far < SEARCH_END)) fail('#NUM!', 'No rate was found');
  const direction = differs(start + far) ? 1 : -1;
  // At near the sign is still that of the guess, at far it has changed. Each halving keeps this
  // true, so the rate stays between them.
  for (let count = 0; count < HALVINGS; count++) {
    const middle = (near + far) / 2;
    if (differs(start + direction * middle)) far = middle;
    else near = middle;
  }
  return withUnit(Math.expm1(start + direction * far), { kind: 'percent' });
}

export const FINANCE_FUNCTIONS: FormulaFunctions = {
  PMT: numeric('rate, periods, present value, [future value], [at start]', getPayment),
  IPMT: numeric('rate, period, periods, present value, [future value], [at start]', getInterest),
  PPMT: numeric(
    'rate, period, periods, present value, [future value], [at start]',
    (rate, period, periods, present, future, isAtStart) =>
      getPayment(rate, periods, present, future, isAtStart) -
      getInterest(rate, period, periods, present, future, isAtStart),
  ),
  FV: numeric('rate, periods, payment, [present value], [at start]', getFutureValue),
  PV: numeric(
    'rate, periods, payment, [future value], [at start]',
    (rate, periods, payment, future = 0, isAtStart = 0) =>
      divide(-(future + payment * getAnnuity(rate, periods, isAtStart)), (1 + rate) ** periods),
  ),
  NPER: numeric('rate, payment, present value, [future value], [at start]', getPeriodCount),
  RATE: define(
    'periods, payment, present value, [future value], [at start], [guess]',
    (periods, payment, present, future = 0, isAtStart = 0, guess = 0.1) => {
      const [count, paid, lent, left, isEarly] = [periods, payment, present, future, isAtStart].map(toNumber);
      // Zero where the loan ends at the wanted future value: for 10 periods without payments,
      // -1000 becomes 2000 at 7.18%.
      return findRate((rate) => getFutureValue(rate, count, paid, lent, isEarly) - left, toNumber(guess));
    },
  ),
  NPV: define('rate, value, …', (rate, ...values) => getPresentValue(toNumber(rate), getNumbers(...values))),
  IRR: define('values, [guess]', (values, guess = 0.1) => {
    const numbers = getNumbers(values);
    // getPresentValue discounts even the first value, but one common factor does not move the rate
    // at which the sum is zero.
    return findRate((rate) => getPresentValue(rate, numbers), toNumber(guess));
  }),
  SLN: keepingUnit('cost, final value, periods', (cost, final, periods) => divide(cost - final, periods)),
};
