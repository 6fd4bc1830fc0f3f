import { twoDigits } from './stringUtil.ts';
import type { Time } from './timeUtil.ts';

const WEEKDAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');
const MONTHS = 'January February March April May June July August September October November December'.split(' ');

/**
 * Writes a date in English. Tokens: "dddd" Monday, "ddd" Mon, "dd" 05, "d" 5, "mmmm" January, "mmm" Jan, "mm" 01,
 * "yyyy" 2024, "yy" 24, "h:MMtt" 3:07pm, "HH:MM" 15:07.
 */
export function formatDate(time: Time, mask: string): string {
  const date = new Date(time);
  const weekday = WEEKDAYS[date.getDay()];
  const month = MONTHS[date.getMonth()];
  const minutes = twoDigits(date.getMinutes());
  const values: Record<string, string | number | undefined> = {
    dddd: weekday,
    ddd: weekday?.slice(0, 3),
    dd: twoDigits(date.getDate()),
    d: date.getDate(),
    mmmm: month,
    mmm: month?.slice(0, 3),
    mm: twoDigits(date.getMonth() + 1),
    yyyy: date.getFullYear(),
    yy: twoDigits(date.getFullYear() % 100),
    h: date.getHours() % 12 || 12,
    HH: twoDigits(date.getHours()),
    MM: minutes,
    MMtt: `${minutes}${date.getHours() < 12 ? 'am' : 'pm'}`,
  };
  return mask.replace(/\b\w+\b/g, (token) => String(values[token] ?? token));
}
