// As people write it, a date has no time zone: the fields of every date here are to be read as UTC.
import { getNumericDateFormat, getNumericDatePattern, useUSDateFormat } from './localLanguageUtils.ts';
import { MINUTE } from './timeUtil.ts';

const TIME = String.raw`\d{1,2}:\d{2}(?::\d{2})?(?: [ap]m)?`;

const ISO_DATE = /^(\d{4}-\d{2}-(\d{2}))([T ]\d{2}:\d{2}.*)?$/;
const ZONE = /(z|[+-]\d{2}:?\d{2})$/i;
const MILLISECONDS = /^-?\d{8,}$/;
const TWELVE_HOUR_TIME = /\b(\d{1,2})((?::\d{2}){0,2})\s?([ap]m)\b/i;
const TIME_ALONE = new RegExp(`^${TIME}$`, 'i');
const NUMERIC_DATE = new RegExp(
  String.raw`^(\d{4}|\d{1,2})[/.-] ?(\d{1,2})[/.-] ?(\d{4}|\d{1,2})\.?(?:,?\s+(${TIME}))?$`,
  'i',
);
const BRACKETS_AND_DIRECTION_MARKS = /[()\p{Bidi_Control}]/gu;
const MONTH_NAME =
  /\b(jan(uary)?|feb(ruary)?|mar(ch)?|apr(il)?|may|june?|july?|aug(ust)?|sep(t|tember)?|oct(ober)?|(nov|dec)(ember)?)\b/i;
const DAY_OF_MONTH = /(?<!:)\b(\d{1,2})(?:st|nd|rd|th)?\b(?!:)/i;
/** A time zone is none, as in "8:00 +0100" and "8:00 am GMT+0100". */
const FULL_YEAR = /(?<!:\d\d\D*[+-])\d{4}/;
/** Such as "5, 7 May", "May 5, June 7" and "May 5-7", but not "May-05-07". */
const SEVERAL_DAYS = new RegExp(
  [
    `(${DAY_OF_MONTH.source}.*${DAY_OF_MONTH.source}|${MONTH_NAME.source}).*${MONTH_NAME.source}`,
    String.raw`(?<![-/])\b\d{1,2}(st|nd|rd|th)?([-–/&]| [-–/&] )\d{1,2}(?!\d)`,
  ].join('|'),
  'i',
);

function readDate(text: string): Date | null {
  const date = new Date(`${text} UTC`);
  return Number.isNaN(date.getTime()) ? null : date;
}

/** Reads a moment as the time that this machine's clock shows at it. */
function readMoment(value: string | number): Date | null {
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? null : new Date(date.getTime() - date.getTimezoneOffset() * MINUTE);
}

/** Checks the day, because the platform's parser would turn 31 February into a day in March. */
function readDateOnDay(text: string, day: string | undefined): Date | null {
  const date = readDate(text);
  return date?.getUTCDate() === Number(day) ? date : null;
}

function readIsoDate(text: string): Date | null {
  const [match, isoDate = '', day, time = ''] = ISO_DATE.exec(text) ?? [];
  // After hyphens, Safari takes no "UTC".
  const date = isoDate.replaceAll('-', '/');
  if (!match || !readDateOnDay(date, day)) return null;
  return ZONE.test(time) ? readMoment(text) : readDate(`${date} ${time.slice(1)}`);
}

/** Reads a date as the program writes it in this locale, whatever stands between the numbers. */
function readOwnDate(text: string, locale: string): Date | null {
  const { year = '', month, day, time = '' } = getNumericDatePattern(locale).exec(text)?.groups ?? {};
  return year.length === 4 ? readDateOnDay(`${month}/${day}/${year} ${time}`, day) : null;
}

function readNumericDate(text: string, locale: string): Date | null {
  const [match, first = '', second, third = '', time = ''] = NUMERIC_DATE.exec(text) ?? [];
  if (!match) return null;
  if (first.length === 4) return readDateOnDay(`${second}/${third}/${first} ${time}`, third);
  if (third.length === 1) return null;
  const [month, day] = useUSDateFormat(locale) ? [first, second] : [second, first];
  return readDateOnDay(`${month}/${day}/${third} ${time}`, day);
}

function readDateInWords(text: string): Date | null {
  const [day, ...others] = Array.from(text.matchAll(new RegExp(DAY_OF_MONTH, 'gi')), ([, number = '']) => number);
  if (!day || !MONTH_NAME.test(text) || SEVERAL_DAYS.test(text)) return null;
  // At most one further number is the year. "May 5, 7" are two days.
  const years = [...others, ...(FULL_YEAR.exec(text) ?? [])];
  if (years[1] || years[0]?.length === 1) return null;
  const year = years.length ? '' : ` ${new Date().getFullYear()}`;
  return readDateOnDay(text.replace(DAY_OF_MONTH, day) + year, day);
}

/** Drops brackets and writes "3pm" as "3:00 pm". */
const normalise = (text: string) =>
  text
    .replace(BRACKETS_AND_DIRECTION_MARKS, '')
    .replace(TWELVE_HOUR_TIME, (_match, hour, minutes, marker) => `${hour}${minutes || ':00'} ${marker}`);

/** Reads a typed date, time or both. The locale decides whether 1/2/2024 is in January or February. */
export function parseDateText(typed: string | null | undefined, locale: string): Date | null {
  const trimmed = typed?.trim();
  if (!trimmed) return null;
  if (MILLISECONDS.test(trimmed)) return readMoment(Number(trimmed));
  const text = normalise(trimmed);
  if (TIME_ALONE.test(text)) return readDate(`${new Date().toLocaleDateString('en-US')} ${text}`);
  return readIsoDate(trimmed) ?? readOwnDate(text, locale) ?? readNumericDate(text, locale) ?? readDateInWords(text);
}

export const textHasSeconds = (text: string): boolean => /\d:\d{2}:\d{2}/.test(text);

type DateTimeTextOptions = { hasTime?: boolean; hasSeconds?: boolean; useTwelveHour?: boolean };

export function formatDateTimeText(
  date: Date,
  { hasTime, hasSeconds, useTwelveHour }: DateTimeTextOptions,
  locale: string,
): string {
  const day = getNumericDateFormat(locale).format(date);
  if (!hasTime) return day;
  // The time is written in English, because local markers and separators ("午後3:04", "15.04") could not be read back.
  const time = date.toLocaleTimeString('en-US', {
    hour: 'numeric',
    minute: '2-digit',
    second: hasSeconds ? '2-digit' : undefined,
    hourCycle: useTwelveHour ? 'h12' : 'h23',
    timeZone: 'UTC',
  });
  return `${day} ${time}`;
}
