import { DAY, getCurrentTime, HOUR, MINUTE, MONTH, SECOND, WEEK, YEAR } from './timeUtil.ts';

const UNITS = [
  ['year', YEAR],
  ['month', MONTH],
  ['week', WEEK],
  ['day', DAY],
  ['hour', HOUR],
  ['min', MINUTE],
  ['sec', SECOND],
] as const;

/** A duration in its largest unit, from a date or from seconds that are positive in the past. */
export function humanTime(time: number | Date, withSuffix = false): string {
  const seconds = time instanceof Date ? Math.round((getCurrentTime() - time.getTime()) / SECOND) : time;
  const suffix = seconds < 0 ? ' from now' : ' ago';
  for (const [unit, length] of UNITS) {
    const count = Math.floor((Math.abs(seconds) * SECOND) / length);
    if (count >= 1) return `${count} ${unit}${count > 1 ? 's' : ''}${withSuffix ? suffix : ''}`;
  }
  return 'Just now';
}
