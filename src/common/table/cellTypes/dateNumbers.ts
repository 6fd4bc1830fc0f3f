// A date is a number of days, its time their fraction. It has no time zone: everybody reads the same day in a cell.

const DAY_ZERO = Date.UTC(1899, 11, 30);
const SECONDS_PER_DAY = 86_400;
const STORED_DATE = /^(\d{4})-(\d{2})-(\d{2})(?: (\d{2}):(\d{2})(?::(\d{2}))?)?$/;

export const toDayFraction = (hours: number, minutes: number, seconds: number) =>
  (hours * 3600 + minutes * 60 + seconds) / SECONDS_PER_DAY;

/** Whole seconds: what is left of a date number's fraction would differ from day to day. */
export const toTimeOfDay = (dateNumber: number) => Math.round((dateNumber % 1) * SECONDS_PER_DAY) / SECONDS_PER_DAY;

/** January is month 1. Months and days beyond their end run on into the next. */
export const toDateNumber = (year: number, month: number, day: number) =>
  (Date.UTC(year, month - 1, day) - DAY_ZERO) / (SECONDS_PER_DAY * 1000);

/** The result's fields are to be read as UTC. */
export const toUtcDate = (dateNumber: number) => new Date(DAY_ZERO + Math.round(dateNumber * SECONDS_PER_DAY) * 1000);

export const fromUtcDate = (date: Date) => (date.getTime() - DAY_ZERO) / (SECONDS_PER_DAY * 1000);

export const isValidDateNumber = (dateNumber: number) =>
  dateNumber >= toDateNumber(1000, 1, 1) && dateNumber < toDateNumber(10_000, 1, 1);

export const fromLocalDate = (date: Date) =>
  toDateNumber(date.getFullYear(), date.getMonth() + 1, date.getDate()) +
  toDayFraction(date.getHours(), date.getMinutes(), date.getSeconds());

/** What clocks show now, here or in the given time zone. Swedish writes times as they are stored. */
export const getClockTime = (timeZone?: string) =>
  (timeZone && fromStoredDate(new Date().toLocaleString('sv-SE', { timeZone }))) || fromLocalDate(new Date());

export const toLocalDate = (dateNumber: number) => new Date(toUtcDate(dateNumber).toISOString().slice(0, -1));

/** "2024-03-04", followed by the time and its seconds where they are not zero. */
export const toStoredDate = (dateNumber: number) =>
  toUtcDate(dateNumber)
    .toISOString()
    .slice(0, 19)
    .replace('T', ' ')
    .replace(/( 00:00)?:00$/, '');

export function fromStoredDate(text: string): number | undefined {
  const fields = STORED_DATE.exec(text)?.slice(1);
  if (!fields) return undefined;
  const [year, month, day, hours, minutes, seconds] = fields.map((field) => Number(field ?? 0));
  const date = toDateNumber(year, month, day);
  return toStoredDate(date) === text.slice(0, 10) ? date + toDayFraction(hours, minutes, seconds) : undefined;
}
