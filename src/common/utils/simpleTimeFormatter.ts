import { twoDigits } from './stringUtil.ts';
import type { Time } from './timeUtil.ts';

/** "9:05am", and "11pm" on the full hour. */
export function simpleTimeFormatter(time: Time): string {
  const date = new Date(time);
  const hours = date.getHours();
  const minutes = date.getMinutes() ? `:${twoDigits(date.getMinutes())}` : '';
  return `${hours % 12 || 12}${minutes}${hours < 12 ? 'am' : 'pm'}`;
}
