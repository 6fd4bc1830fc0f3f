/*
 * Calculates with dates as day numbers, whose fraction is the time of day. Arguments are checked
 * for range and then either floored to whole days or split into UTC year, month and day; the
 * helpers work on these and lean on toDateNumber to carry months and days that overflow. The table
 * at the end binds them to function names, passing results that are dates through asDate, which
 * checks the range again and adds the unit.
 */
import { range } from 'es-toolkit';
import { isValidDateNumber, toDateNumber, toDayFraction, toUtcDate } from '../../cellTypes/dateNumbers.ts';
import { fail, getReaderTime, toInteger, toNumber, toText, type Value, withUnit } from '../formulaValues.ts';
import { define, type FormulaFunctions, getNumbers } from './formulaFunction.ts';

const checked = (dateNumber: number) =>
  isValidDateNumber(dateNumber) ? dateNumber : fail('#NUM!', 'The date is out of range');

const asDate = (dateNumber: number) => withUnit(checked(dateNumber), { kind: 'date' });
/**
 * Drops the time of day, so that differences between two results are whole days.
 */
const toDay = (value: Value) => Math.floor(checked(toNumber(value)));

function getFields(value: Value) {
  const date = toUtcDate(checked(toNumber(value)));
  return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1, day: date.getUTCDate() };
}

const field = (read: (date: Date) => number) => define('date', (value) => read(toUtcDate(checked(toNumber(value)))));

function getEndOfMonth(start: Value, months: Value) {
  const { year, month } = getFields(start);
  // Day 0 of a month is the last day of the month before. For 31 January 2024 and 1 month this
  // asks for day 0 of March, which is 29 February.
  return toDateNumber(year, month + toInteger(months) + 1, 0);
}

function addMonths(start: Value, months: Value) {
  const { year, month, day } = getFields(start);
  // A day that the target month lacks spills into the next one: 31 January 2024 plus 1 month gives
  // 2 March, and the minimum pulls it back to 29 February.
  return Math.min(toDateNumber(year, month + toInteger(months), day), getEndOfMonth(start, months));
}

function getDifference(start: Value, end: Value, unit: Value) {
  const [from, to, days] = [getFields(start), getFields(end), toDay(end) - toDay(start)];
  if (days < 0) fail('#NUM!', 'The start is after the end');
  // The last month counts only once its day is reached: from 15 January to 14 March 2023 is 2 - 1
  // = 1 month, and "MD" then counts the 27 days since 15 February.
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

/** In type 1 the week begins with Sunday as 1, in type 2 with Monday as 1, and in type 3 with Monday as 0. */
function getWeekday(value: Value, type: Value = 1) {
  const sinceSunday = toUtcDate(checked(toNumber(value))).getUTCDay();
  // Moves the start of the week from Sunday to Monday: Sunday turns from 0 into 6, Monday from 1
  // into 0.
  const sinceMonday = (sinceSunday + 6) % 7;
  return (
    [sinceSunday + 1, sinceMonday + 1, sinceMonday][toInteger(type) - 1] ?? fail('#NUM!', 'The type must be 1, 2 or 3')
  );
}

const getSinceMonday = (day: number) => (toUtcDate(day).getUTCDay() + 6) % 7;
const isWorkday = (day: number) => getSinceMonday(day) < 5;

/** The holidays that fall on a workday. */
const getHolidays = (holidays?: Value) =>
  new Set(holidays === undefined ? [] : getNumbers(holidays).map(Math.floor).filter(isWorkday));

/**
 * Both ends count. From Monday 24 November to Friday 5 December 2008 there are 12 days: one whole
 * week gives 5, the remaining five days give 5, and two holidays on workdays leave 8. Swapped ends
 * give the same count, negated.
 */
function countWorkdays(first: number, last: number, holidays: Set<number>): number {
  if (last < first) return -countWorkdays(last, first, holidays);
  // Seven days in a row hold five workdays wherever they begin, so at most six days have to be
  // looked at singly.
  const weeks = Math.floor((last - first + 1) / 7);
  const rest = range(first + weeks * 7, last + 1).filter(isWorkday);
  // Relies on the set holding workdays only; a holiday on a weekend would otherwise be taken off
  // although it was never counted.
  return weeks * 5 + rest.length - [...holidays].filter((day) => first <= day && day <= last).length;
}

/**
 * A count of 0 returns the start itself, even on a weekend, because direction, weeks and left are
 * all 0.
 */
function addWorkdays(start: number, count: number, holidays: Set<number>) {
  const direction = Math.sign(count);
  // Whole weeks are added at once, but never the last one: from a weekend, only single days lead to the next workday.
  const weeks = Math.max(0, Math.ceil(Math.abs(count) / 5) - 1);
  // Checked before the loop, so a huge count fails here. What is left for single steps is at most
  // 5 days plus the holidays passed.
  let day = checked(start + direction * weeks * 7);
  let left = Math.abs(count) - weeks * 5;
  // Counts the holidays after "from" up to and including "to"; multiplying by the direction makes
  // the same test work backwards.
  const passed = (from: number, to: number) =>
    [...holidays].filter((holiday) => (holiday - from) * direction > 0 && (holiday - to) * direction <= 0).length;
  // The jump treated holidays as workdays, so they are owed again. For 151 days from 1 October
  // 2008, 30 weeks lead to 29 April with 1 day left; three holidays on the way make it 4, which
  // ends on 5 May.
  left += passed(start, day);
  while (left > 0) {
    day += direction;
    if (isWorkday(day) && !holidays.has(day)) left--;
  }
  return day;
}

/** The weekday with which a week begins, by the type of week. Monday is 0. */
const WEEK_STARTS: Partial<Record<number, number>> = { 1: 6, 2: 0, 11: 0, 12: 1, 13: 2, 14: 3, 15: 4, 16: 5, 17: 6 };

const getFirstOfYear = (value: Value) => toDateNumber(getFields(value).year, 1, 1);

/** Of the weeks that begin on Monday, the first holds the year's first Thursday. */
function getIsoWeek(value: Value) {
  // The Thursday decides the year of the whole week: for Monday 30 December 2024 it is 2 January
  // 2025, so the week is number 1 of 2025.
  const thursday = toDay(value) - getSinceMonday(toDay(value)) + 3;
  return Math.floor((thursday - getFirstOfYear(thursday)) / 7) + 1;
}

/** The first week holds 1 January, however short that makes it. */
function getWeek(value: Value, type: Value = 1) {
  if (toInteger(type) === 21) return getIsoWeek(value);
  const weekStart = WEEK_STARTS[toInteger(type)] ?? fail('#NUM!', 'The type must be 1, 2, 11 to 17 or 21');
  const first = getFirstOfYear(value);
  // Adds the days of the first week that lie before 1 January. In 2012 that day is a Sunday: for 9
  // March, 68 days later, type 1 adds 0 and gives week 10, type 2 adds 6 and gives week 11.
  return Math.floor((toDay(value) - first + ((getSinceMonday(first) - weekStart + 7) % 7)) / 7) + 1;
}

type Fields = ReturnType<typeof getFields>;

const isLastOfFebruary = ({ year, month, day }: Fields) =>
  month === 2 && day === getFields(toDateNumber(year, 3, 0)).day;

/** Counts in months of 30 days, as banks do in Europe or in America. */
function countBankDays(from: Fields, to: Fields, isEuropean: boolean) {
  // A start on the 31st counts as the 30th in both ways of counting; they differ in the end day
  // and in February.
  let [first, last] = [Math.min(from.day, 30), to.day];
  if (isEuropean) last = Math.min(last, 30);
  else {
    if (isLastOfFebruary(from)) {
      if (isLastOfFebruary(to)) last = 30;
      first = 30;
    }
    // Has to follow the February step, which can set first to 30. From 29 February to 31 March
    // 2024 this gives 30 days, against 31 in the European way.
    if (last === 31 && first === 30) last = 30;
  }
  return (to.year - from.year) * 360 + (to.month - from.month) * 30 + last - first;
}

/** The mean length of the years that the days lie in. For at most a year, a 29 February among its days decides. */
function getYearLength(start: number, end: number) {
  const [from, to] = [getFields(start), getFields(end)];
  // Beyond a year the calendar years touched are averaged: 2023 to 2025 have 1096 days, so 365.33
  // each. Below this line the two dates lie in the same year or in neighbouring ones.
  if (end > addMonths(start, 12)) {
    return (toDateNumber(to.year + 1, 1, 1) - toDateNumber(from.year, 1, 1)) / (to.year - from.year + 1);
  }
  const isLeap = (year: number) => toDateNumber(year, 3, 0) - toDateNumber(year, 2, 28) === 1;
  if (from.year === to.year) return isLeap(from.year) ? 366 : 365;
  // Leap years are picked first, since 29 February of another year would spill into 1 March and
  // could be found among the days by mistake.
  const leapDays = [from.year, to.year].filter(isLeap).map((year) => toDateNumber(year, 2, 29));
  return leapDays.some((day) => start <= day && day <= end) ? 366 : 365;
}

function getYearFraction(a: Value, b: Value, basis: Value = 0) {
  // Sorting makes the order of the two dates irrelevant, so the fraction is never negative.
  const [start, end] = [toDay(a), toDay(b)].sort((x, y) => x - y);
  const days = end - start;
  switch (toInteger(basis)) {
    case 0:
    case 4:
      return countBankDays(getFields(start), getFields(end), toInteger(basis) === 4) / 360;
    case 1:
      return days / getYearLength(start, end);
    case 2:
      return days / 360;
    case 3:
      return days / 365;
    default:
      return fail('#NUM!', 'The basis must lie between 0 and 4');
  }
}

/**
 * The optional parameters named in brackets arrive as undefined when left out, which is what lets
 * the defaults of the helpers apply.
 */
export const DATE_FUNCTIONS: FormulaFunctions = {
  TODAY: define('', () => asDate(Math.floor(getReaderTime()))),
  NOW: define('', () => withUnit(getReaderTime(), { kind: 'dateTime' })),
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
  NETWORKDAYS: define('start, end, [holidays]', (start, end, holidays) =>
    countWorkdays(toDay(start), toDay(end), getHolidays(holidays)),
  ),
  WORKDAY: define('start, days, [holidays]', (start, days, holidays) =>
    asDate(addWorkdays(toDay(start), toInteger(days), getHolidays(holidays))),
  ),
  WEEKNUM: define('date, [type]', getWeek),
  ISOWEEKNUM: define('date', getIsoWeek),
  YEARFRAC: define('start, end, [basis]', getYearFraction),
};
