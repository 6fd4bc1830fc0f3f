import { range } from 'es-toolkit';
import {
  fromLocalDate,
  isValidDateNumber,
  toDateNumber,
  toDayFraction,
  toUtcDate,
} from '../../cellTypes/dateNumbers.ts';
import { fail, toInteger, toNumber, toText, type Value, withUnit } from '../formulaValues.ts';
import { define, type FormulaFunctions } from './formulaFunction.ts';

const checked = (dateNumber: number) =>
  isValidDateNumber(dateNumber) ? dateNumber : fail('#NUM!', 'The date is out of range');

const asDate = (dateNumber: number) => withUnit(checked(dateNumber), { kind: 'date' });
const toDay = (value: Value) => Math.floor(checked(toNumber(value)));

function getFields(value: Value) {
  const date = toUtcDate(checked(toNumber(value)));
  return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1, day: date.getUTCDate() };
}

const field = (read: (date: Date) => number) => define('date', (value) => read(toUtcDate(checked(toNumber(value)))));

function getEndOfMonth(start: Value, months: Value) {
  const { year, month } = getFields(start);
  return toDateNumber(year, month + toInteger(months) + 1, 0);
}

function addMonths(start: Value, months: Value) {
  const { year, month, day } = getFields(start);
  return Math.min(toDateNumber(year, month + toInteger(months), day), getEndOfMonth(start, months));
}

function getDifference(start: Value, end: Value, unit: Value) {
  const [from, to, days] = [getFields(start), getFields(end), toDay(end) - toDay(start)];
  if (days < 0) fail('#NUM!', 'The start is after the end');
  const months = (to.year - from.year) * 12 + to.month - from.month - Number(to.day < from.day);
  const daysSince = (passedMonths: number) => toDay(end) - addMonths(start, passedMonths);
  // A unit of two letters counts only what is left over after whole years or months.
  const byUnit = new Map(
    Object.entries({
      D: days,
      M: months,
      Y: Math.floor(months / 12),
      MD: daysSince(months),
      YD: daysSince(months - (months % 12)),
      YM: months % 12,
    }),
  );
  return byUnit.get(toText(unit).toUpperCase()) ?? fail('#NUM!', 'The unit must be "D", "M", "Y", "MD", "YD" or "YM"');
}

/** Of type 1 the week begins with Sunday as 1, of type 2 with Monday as 1, and of type 3 with Monday as 0. */
function getWeekday(value: Value, type: Value = 1) {
  const sinceSunday = toUtcDate(checked(toNumber(value))).getUTCDay();
  const sinceMonday = (sinceSunday + 6) % 7;
  return (
    [sinceSunday + 1, sinceMonday + 1, sinceMonday][toInteger(type) - 1] ?? fail('#NUM!', 'The type must be 1, 2 or 3')
  );
}

function countWorkdays(first: number, last: number): number {
  if (last < first) return -countWorkdays(last, first);
  const weeks = Math.floor((last - first + 1) / 7);
  const rest = range(first + weeks * 7, last + 1).filter((day) => toUtcDate(day).getUTCDay() % 6 !== 0);
  return weeks * 5 + rest.length;
}

export const DATE_FUNCTIONS: FormulaFunctions = {
  TODAY: define('', () => asDate(Math.floor(fromLocalDate(new Date())))),
  NOW: define('', () => withUnit(fromLocalDate(new Date()), { kind: 'dateTime' })),
  DATE: define('year, month, day', (year, month, day) =>
    asDate(toDateNumber(toInteger(year), toInteger(month), toInteger(day))),
  ),
  TIME: define('hour, minute, second', (hour, minute, second) =>
    withUnit(toDayFraction(toNumber(hour), toNumber(minute), toNumber(second)) % 1, { kind: 'time' }),
  ),
  DATEVALUE: define('text', (text) => asDate(toDay(text))),
  YEAR: field((date) => date.getUTCFullYear()),
  MONTH: field((date) => date.getUTCMonth() + 1),
  DAY: field((date) => date.getUTCDate()),
  WEEKDAY: define('date, [type]', getWeekday),
  HOUR: field((date) => date.getUTCHours()),
  MINUTE: field((date) => date.getUTCMinutes()),
  SECOND: field((date) => date.getUTCSeconds()),
  DAYS: define('end, start', (end, start) => toDay(end) - toDay(start)),
  DATEDIF: define('start, end, unit', getDifference),
  EDATE: define('start, months', (start, months) => asDate(addMonths(start, months))),
  EOMONTH: define('start, months', (start, months) => asDate(getEndOfMonth(start, months))),
  NETWORKDAYS: define('start, end', (start, end) => countWorkdays(toDay(start), toDay(end))),
};
