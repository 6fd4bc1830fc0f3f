import type { Time } from './timeUtil.ts';

const WEEKDAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');
const MONTHS = 'January February March April May June July August September October November December'.split(' ');

/** In English. Tokens: "dddd" Monday, "ddd" Mon, "d" 5, "mmmm" January, "mmm" Jan, "yyyy" 2024. */
export function formatDate(time: Time, mask: string): string {
  const date = new Date(time);
  const weekday = WEEKDAYS[date.getDay()];
  const month = MONTHS[date.getMonth()];
  const values: Record<string, string | number | undefined> = {
    dddd: weekday,
    ddd: weekday?.slice(0, 3),
    d: date.getDate(),
    mmmm: month,
    mmm: month?.slice(0, 3),
    yyyy: date.getFullYear(),
  };
  return mask.replace(/\b\w+\b/g, (token) => String(values[token] ?? token));
}
