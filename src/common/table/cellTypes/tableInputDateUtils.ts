import { parseDateText, textHasSeconds } from '../../utils/dateText.ts';
import { getLocalMonths, getLocalWeekdays, getNumericDatePattern } from '../../utils/localLanguageUtils.ts';
import type { CellDateFormat, CellFormattingOptions, CellTimeFormat } from '../tableTypes.ts';
import { fromStoredDate, fromUtcDate, isValidDateNumber, toStoredDate } from './dateNumbers.ts';
import { readWrittenDate } from './writtenDates.ts';

const TIME = /\d:\d{2}|\d\s?[ap]m\b/i;
const TIME_ALONE = /^[\d:]+\s?([ap]m)?$/i;
const TIME_AFTER_DATE = /\s\(?(\d{1,2}:\d{2}(?::\d{2})?(?:\s?[ap]m)?)\)?$/i;
/** Before an offset, as in "9:30 GMT+0100", it says nothing more. By itself it does, and stays with its text. */
const GMT_OF_OFFSET = /(?<=:\d\d\D*)gmt(?=[+-]\d{4}\b)/i;
const LONGEST_DATE = 80;

const mayBeDate = (text: string) => text.length <= LONGEST_DATE && /\d/.test(text) && !/^-?\d+$|\n/.test(text);

/** The platform's parser skips words that it does not know, and would make a date of "Call Ann on May 5". */
function hasOnlyDateWords(text: string) {
  const names = [getLocalMonths('en-US'), getLocalWeekdays('en-US')].flatMap(({ short, long }) => [...short, ...long]);
  const known = [...names, 'sept', 'am', 'pm', 'st', 'nd', 'rd', 'th', 't', 'z'];
  const words = text.replace(GMT_OF_OFFSET, '').match(/\p{L}+/gu) ?? [];
  return words.every((word) => known.includes(word.toLowerCase()));
}

/** "1.2.10" is a date only where dates are written with full stops. */
const looksLikeVersion = (text: string, locale: string) =>
  /^\d+\.\d+\.\d+$/.test(text) && !new Date(0).toLocaleDateString(locale).includes('.');

function getDateFormat(text: string): CellDateFormat {
  if (TIME_ALONE.test(text)) return 'NONE';
  if (/^\d{4}-/.test(text)) return 'ISO';
  return /[a-z]{3}/i.test(text) ? 'MEDIUM' : 'NUMERIC';
}

function readDateNumber(text: string, locale: string) {
  if (!mayBeDate(text)) return undefined;
  if (!(hasOnlyDateWords(text) || getNumericDatePattern(locale).test(text)) || looksLikeVersion(text, locale))
    return undefined;
  const date = parseDateText(text, locale);
  return fromStoredDate(text) ?? (date ? fromUtcDate(date) : undefined);
}

/** Reads a date or time in numbers or English words. The locale decides whether 1/2/2024 is in January or February. */
export function readDateTime(given: string, locale: string) {
  const text = given.trim();
  const dateNumber = readDateNumber(text, locale);
  if (dateNumber === undefined || !isValidDateNumber(dateNumber)) return undefined;
  return {
    dateNumber,
    numericDateTimeString: toStoredDate(dateNumber),
    options: { hasTime: TIME.test(text), hasSeconds: textHasSeconds(text), dateFormat: getDateFormat(text) },
  };
}

/** Reads what somebody types, who may also name the month in the own language. */
export function parseTableDateTime(typed: string, locale: string): ReturnType<typeof readDateTime> {
  const text = typed.trim();
  const [timeText = '', time = ''] = TIME_AFTER_DATE.exec(text) ?? [];
  const written = mayBeDate(text) && readWrittenDate(text.slice(0, text.length - timeText.length), locale);
  if (!written) return readDateTime(text, locale);

  const { year = new Date().getFullYear(), month, day, dateFormat = getDateFormat(text) } = written;
  const date = readDateTime(`${month}/${day}/${year} ${time}`, 'en-US');
  return date && { ...date, options: { ...date.options, dateFormat } };
}

/** Where only dates belong, "24.12." and "3/4" are days of this year. Elsewhere they may be anything. */
export const addThisYear = (text: string) =>
  text.trim().replace(/^(\d{1,2}([./-])\d{1,2})\2?$/, `$1$2${new Date().getFullYear()}`);

function getTimeFormat(text: string, hasSeconds?: boolean): CellTimeFormat {
  const clock = /[ap]m\b/i.test(text) ? 'TWELVE_HOUR' : 'TWENTY_FOUR_HOUR';
  return hasSeconds ? `${clock}_SECONDS` : clock;
}

/** The formats after a date was typed: those that the cell had stay, as long as they show what was typed. */
export function getDateTimeTypeOptions(
  text: string,
  typed: CellFormattingOptions,
  previous: CellFormattingOptions = {},
): CellFormattingOptions {
  const unlessNone = <Format>(format: Format) => (format === 'NONE' ? undefined : format);
  const isTimeAlone = typed.dateFormat === 'NONE';
  const keptTimeFormat = typed.hasSeconds && !previous.hasSeconds ? undefined : unlessNone(previous.timeFormat);
  return {
    dateFormat: isTimeAlone ? 'NONE' : (unlessNone(previous.dateFormat) ?? typed.dateFormat),
    timeFormat: typed.hasTime ? (keptTimeFormat ?? getTimeFormat(text, typed.hasSeconds)) : 'NONE',
  };
}
