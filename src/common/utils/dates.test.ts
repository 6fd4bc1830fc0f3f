import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { formatDateTimeText, parseDateText } from './dateText.ts';
import { formatDate } from './formatDate.ts';
import { friendlyDateFormatter } from './friendlyDateFormatter.ts';
import { friendlyTimeFormatter } from './friendlyTimeFormatter.ts';
import {
  getConnectingDateWords,
  getLocalMonths,
  getLocalNumberFormattingSymbols,
  getLocalWeekdays,
} from './localLanguageUtils.ts';
import { simpleTimeFormatter } from './simpleTimeFormatter.ts';
import {
  DAY,
  HOUR,
  isOverdue,
  MINUTE,
  SECOND,
  shiftIntoTimezone,
  shiftOutOfTimezone,
  toLocalIsoText,
} from './timeUtil.ts';

// In this zone the clocks went forward on the day before "now".
beforeEach(() => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.setSystemTime(new Date('2024-03-11T10:00'));
});

afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

it.each([
  ['2024-03-11T00:00', 'Today'],
  ['2024-03-11T23:59', 'Today'],
  ['2024-03-12T00:00', 'Tomorrow'],
  ['2024-03-10T23:59', 'Yesterday'],
  ['2024-03-09T23:30', 'Saturday, Mar 9'],
  ['2023-12-31T12:00', 'Sunday, Dec 31, 2023'],
  ['2025-01-01T00:00', 'Wednesday, Jan 1, 2025'],
])('names the day of %s "%s"', (time, expected) => {
  expect(friendlyDateFormatter({ timestamp: new Date(time) })).toBe(expected);
});

it.each([
  [0, 'Just now'],
  [30 * SECOND, 'A few seconds ago'],
  [MINUTE, '1 min ago'],
  [3 * HOUR, '3 hours ago'],
  [14 * DAY, '2 weeks ago'],
  [29 * DAY, '11 Feb 2024'],
  [-30 * SECOND, '30 secs from now'],
])('tells an age of %i ms as "%s"', (age, expected) => {
  expect(friendlyTimeFormatter({ timestamp: Date.now() - age, showSuffix: true })).toBe(expected);
});

it.each([
  ['00:00', '12am'],
  ['09:05', '9:05am'],
  ['12:00', '12pm'],
  ['13:30', '1:30pm'],
])('writes %s as %s', (time, expected) => {
  expect(simpleTimeFormatter(new Date(`2024-01-01T${time}`))).toBe(expected);
});

it('writes a full time with 24 hours', () => {
  expect(formatDate(new Date('2024-01-05T15:07'), 'd mmm yyyy - HH:MM')).toBe('5 Jan 2024 - 15:07');
});

it.each([
  ['1/2/2024', 'en-US', '2024-01-02T00:00'],
  ['1-2-2024 (3pm)', 'en-GB', '2024-02-01T15:00'],
  [' 2024-01-02 ', 'en-GB', '2024-01-02T00:00'],
  ['1714564800000', 'en-US', '2024-05-01T08:00'],
  ['3:15PM', 'en-US', '2024-03-11T15:15'],
  // The clocks skipped this time.
  ['3/10/2024 2:30am', 'en-US', '2024-03-10T02:30'],
  ['5th June 9am', 'en-US', '2024-06-05T09:00'],
  ['Jan 5, 2020', 'en-US', '2020-01-05T00:00'],
  ['05-Jan-20 9:30', 'en-US', '2020-01-05T09:30'],
  ['Sun, 05 Jan 20 9:30 +0100', 'en-US', '2020-01-05T09:30'],
  ['Sun, 05 Jan 20 9:30am GMT+0100', 'en-US', '2020-01-05T09:30'],
  ['Mon 5 Jan 10-11', 'en-US', null],
  ['May-05-2020', 'en-US', '2020-05-05T00:00'],
  ['5-7 May', 'en-US', null],
  ['5/7 May 2026', 'en-US', null],
  ['10, 12 May', 'en-US', null],
  ['3 May–5 May', 'en-US', null],
  ['May 10, June 12', 'en-US', null],
  ['May 10-12', 'en-US', null],
  ['May 5, 7', 'en-US', null],
  ['2024-01-02T03:04:00Z', 'en-US', '2024-01-01T22:04'],
  ['3.05.2024 г.', 'bg-BG', '2024-05-03T00:00'],
  ['1984年8月20日', 'zh-SG', '1984-08-20T00:00'],
  ['3.05.2024 г. 5 or 6', 'bg-BG', null],
  ['2/31/2024', 'en-US', null],
  ['2024-02-31 10:00', 'en-US', null],
  ['market 5', 'en-US', null],
  ['12', 'en-US', null],
])('reads %j in %s as %s', (text, locale, expected) => {
  expect(parseDateText(text, locale)).toEqual(expected && new Date(`${expected}Z`));
});

it.each(['en-US', 'en-GB', 'de-DE', 'fi-FI', 'sv-SE', 'ja-JP', 'ko-KR', 'th-TH', 'fa-IR', 'ar-EG'])(
  'reads back a date that it wrote in %s',
  (locale) => {
    const date = new Date('2024-02-01T15:04:05Z');
    const text = formatDateTimeText(date, { hasTime: true, hasSeconds: true, useTwelveHour: true }, locale);
    expect(parseDateText(text, locale)).toEqual(date);
  },
);

it('lets a due date without a time last its whole day', () => {
  expect(isOverdue(new Date('2024-03-11T09:00'), true)).toBe(true);
  expect(isOverdue(new Date('2024-03-11T09:00'), false)).toBe(false);
  expect(isOverdue(new Date('2024-03-10T23:00'), false)).toBe(true);
});

it.each([
  ['America/Los_Angeles', '2027-01-15T17:00:00.000-08:00'],
  ['Asia/Kathmandu', '2027-01-16T06:45:00.000+05:45'],
  ['UTC', '2027-01-16T01:00:00.000+00:00'],
])('writes a time as the clocks in %s show it', (zone, text) => {
  vi.stubEnv('TZ', zone);
  expect(toLocalIsoText(Date.parse(text))).toBe(text);
});

it("shifts a time to another zone's clock and back", () => {
  const inTokyo = shiftIntoTimezone(Date.now(), -540);
  expect(simpleTimeFormatter(inTokyo)).toBe('11pm');
  expect(shiftOutOfTimezone(inTokyo, -540)).toBe(Date.now());
});

it('knows the date and number vocabulary of a locale', () => {
  expect(getLocalMonths('fr-FR').short[0]).toBe('janv');
  expect(getLocalMonths('en-u-ca-persian').long[0]).toBe('january');
  expect(getLocalWeekdays('en-US').long[0]).toBe('saturday');
  expect(getConnectingDateWords('es-ES')).toEqual(['de']);
  expect(getLocalNumberFormattingSymbols('de-DE')).toEqual({ thousandsSeparator: '.', decimalSeparator: ',' });
});
