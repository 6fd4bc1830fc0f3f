import { escapeRegExp, memoize, once, range } from 'es-toolkit';
import { getDateNames } from '../../utils/localLanguageUtils.ts';
import type { CellDateFormat } from '../tableTypes.ts';
import { DATE_OPTIONS, getDateFormat } from './formatCellValue.ts';
import { toWesternKeys } from './tableInputNumberUtils.ts';

const STYLES = {
  MEDIUM: DATE_OPTIONS.MEDIUM,
  LONG: DATE_OPTIONS.LONG,
  FULL: DATE_OPTIONS.FULL,
  WITHOUT_YEAR: { month: 'long', day: 'numeric' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

type Style = keyof typeof STYLES;

const hasLetters = (text: string) => /\p{L}/u.test(text);
const withoutMarks = (text: string) => text.replace(/\p{Bidi_Control}/gu, '').trim();

/** Beside words, full stops, commas and further spaces do not count: "24.Dez 2026" reads like "24. Dez. 2026". */
const simplify = (text: string) =>
  withoutMarks(text)
    .toLowerCase()
    .replace(/(?<=[\p{L}\p{M}])\./gu, '')
    .replace(/[\s.,،]+/g, ' ')
    .trim();

const toPlaces = (...lists: string[][]) =>
  new Map(lists.flatMap((names) => names.map((name, place) => [simplify(toWesternKeys(name)), place] as const)));

/** Names that people may write where the locale itself has others. */
function getOtherMonths(locale: string, style: Style) {
  if (style === 'MEDIUM') return toPlaces();
  const { months, shortMonths } = getDateNames(locale);
  // Without a year, short names have too many other meanings: "1 Set" may be a set.
  return style === 'WITHOUT_YEAR' ? toPlaces(months) : toPlaces(months, shortMonths);
}

const FIELDS: Partial<Record<string, string>> = {
  day: String.raw`(?<day>\d{1,2})`,
  month: String.raw`(?<month>\d{1,2})`,
  year: String.raw`(?<year>\d{4})`,
  weekday: '(?<weekday>.+?)',
};

/** Reads what the locale writes in one style. */
function createReader(locale: string, style: Style) {
  const format = getDateFormat({ locale, ...STYLES[style] });
  const write = (month: number, day: number) => format.formatToParts(Date.UTC(2026, month, day));
  const writeField = (field: string, month: number, day: number) =>
    write(month, day).find(({ type }) => type === field)?.value ?? '';

  const isNamed = !Number(writeField('month', 11, 24));
  const frame = write(11, 24)
    .map(({ type, value }) => (FIELDS[type] ? `<${type}>` : value))
    .join('');
  const hasWords = isNamed || hasLetters(frame.replace(/<\w+>/g, ''));
  const tidy = hasWords ? simplify : withoutMarks;
  const source = escapeRegExp(tidy(frame))
    // Beside a month's name, people leave out words such as "de" or "г."
    .replace(/ [\p{L}\p{M}]+(?= |$)/gu, (word) => (isNamed ? `(?:${word})?` : word))
    .replace(/<(\w+)>/g, (_match, type) => (type === 'month' && isNamed ? '(?<name>.+?)' : FIELDS[type]) ?? '');
  const pattern = new RegExp(`^${source}$`);

  const getMonths = once(() => toPlaces(range(12).map((month) => writeField('month', month, 24))));
  const getOthers = once(() => getOtherMonths(locale, style));
  const getWeekdays = once(() => toPlaces(range(21, 28).map((day) => writeField('weekday', 11, day))));

  return (text: string) => {
    const fields = hasLetters(text) === hasWords ? pattern.exec(tidy(text))?.groups : undefined;
    if (!fields || (fields.weekday && !getWeekdays().has(fields.weekday))) return undefined;
    const { day, name, year } = fields;
    const place = name ? (getMonths().get(name) ?? getOthers().get(name)) : Number(fields.month) - 1;
    if (place === undefined) return undefined;
    const dateFormat: CellDateFormat = style === 'WITHOUT_YEAR' ? 'LONG' : style;
    return { day, month: place + 1, year, dateFormat: hasWords ? dateFormat : undefined };
  };
}

const getReader = memoize(({ locale, style }: { locale: string; style: Style }) => createReader(locale, style), {
  getCacheKey: ({ locale, style }) => locale + style,
});

/** Reads a date as the locale writes it, also with the month's name. English is for everybody, and read elsewhere. */
export function readWrittenDate(text: string, locale: string) {
  if (/^en\b/.test(locale)) return undefined;
  const styles = Object.keys(STYLES) as Style[];
  // Only the first style may do without words.
  for (const style of hasLetters(text) ? styles : styles.slice(0, 1)) {
    const date = getReader({ locale, style })(text);
    if (date) return date;
  }
  return undefined;
}
