import type { Time } from './timeUtil.ts';

/** "9:05am", and "11pm" on the full hour. */
export function simpleTimeFormatter(time: Time): string {
  const date = new Date(time);
  const hours = date.getHours();
  const minutes = date.getMinutes() ? `:${String(date.getMinutes()).padStart(2, '0')}` : '';
  return `${hours % 12 || 12}${minutes}${hours < 12 ? 'am' : 'pm'}`;
}
