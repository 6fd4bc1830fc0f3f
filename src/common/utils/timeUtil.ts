import { twoDigits } from './stringUtil.ts';

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;
export const WEEK = 7 * DAY;
export const MONTH = 30 * DAY;
export const YEAR = 365 * DAY;

/** A date, or milliseconds since the epoch. */
export type Time = Date | number;

export const getCurrentTime = (): number => Date.now();

export function getStartOfDay(time: Time): Date {
  const date = new Date(time);
  date.setHours(0, 0, 0, 0);
  return date;
}

export const getStartOfYear = (time: Time): Date => new Date(new Date(time).getFullYear(), 0, 1);

/** Moves by calendar days, which are not 24 hours long when the clocks change. */
export function addDays(time: Time, days: number): Date {
  const date = new Date(time);
  date.setDate(date.getDate() + days);
  return date;
}

export const isDateBefore = (first: Time, second?: Time | null): boolean => second != null && +first < +second;

export const isSameDay = (first: Time, second?: Time | null): boolean =>
  second != null && +getStartOfDay(first) === +getStartOfDay(second);

/** A due date without a time of day is overdue only once its whole day has passed. */
export const isOverdue = (dueDate: Time, hasTime: boolean | undefined, now: Time = getCurrentTime()): boolean =>
  isDateBefore(dueDate, hasTime ? now : getStartOfDay(now));

export const isDueToday = (dueDate: Time, now: Time = getCurrentTime()): boolean => isSameDay(dueDate, now);

/** ISO text with this machine's offset from UTC. Its first ten characters are the day that the clock here shows. */
export function toLocalIsoText(time: Time): string {
  const offset = -new Date(time).getTimezoneOffset();
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60].map(twoDigits);
  const wallClock = new Date(+time + offset * MINUTE).toISOString().slice(0, -1);
  return `${wallClock}${offset < 0 ? '-' : '+'}${hours}:${minutes}`;
}

/**
 * The time at which this machine's clock shows what a clock in the other zone shows at `ms`.
 * The offset is in minutes, as `getTimezoneOffset` gives it; without one the time stays as it is.
 */
export function shiftIntoTimezone(ms: number, timezoneOffset?: number | null): number {
  if (timezoneOffset == null) return ms;
  const wallClock = new Date(ms - timezoneOffset * MINUTE).toISOString();
  // The text has lost its "Z", so it is read as local time.
  return Date.parse(wallClock.slice(0, -1));
}

export const shiftOutOfTimezone = (ms: number, timezoneOffset: number): number =>
  ms + (timezoneOffset - new Date(ms).getTimezoneOffset()) * MINUTE;
