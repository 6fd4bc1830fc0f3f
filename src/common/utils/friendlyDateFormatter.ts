import { formatDate } from './formatDate.ts';
import { addDays, getCurrentTime, getStartOfYear, isSameDay, type Time } from './timeUtil.ts';

type FriendlyDateOptions = {
  timestamp?: Time;
  /** The mask for a date in the reference time's year. */
  simpleFormat?: string;
  longFormat?: string;
  relativeTimestamp?: Time;
};

function formatDistantDate(time: Time, simpleFormat: string, longFormat: string, reference: Time): string {
  const isSameYear = +getStartOfYear(time) === +getStartOfYear(reference);
  return formatDate(time, isSameYear ? simpleFormat : longFormat);
}

function formatPastDate(time: Time, simpleFormat: string, longFormat: string, reference: Time): string {
  if (isSameDay(time, reference)) return 'Today';
  if (isSameDay(time, addDays(reference, -1))) return 'Yesterday';
  return formatDistantDate(time, simpleFormat, longFormat, reference);
}

function formatFutureDate(time: Time, simpleFormat: string, longFormat: string, reference: Time): string {
  if (isSameDay(time, reference)) return 'Today';
  if (isSameDay(time, addDays(reference, 1))) return 'Tomorrow';
  return formatDistantDate(time, simpleFormat, longFormat, reference);
}

export function friendlyDateFormatter({
  timestamp = getCurrentTime(),
  simpleFormat = 'dddd, mmm d',
  longFormat = 'dddd, mmm d, yyyy',
  relativeTimestamp = getCurrentTime(),
}: FriendlyDateOptions = {}): string {
  const format = +timestamp > +relativeTimestamp ? formatFutureDate : formatPastDate;
  return format(timestamp, simpleFormat, longFormat, relativeTimestamp);
}
