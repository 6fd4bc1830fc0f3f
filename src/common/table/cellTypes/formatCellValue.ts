import { memoize } from 'es-toolkit';
import {
  getLocalAmountSymbols,
  getLocalNumberFormattingSymbols,
  getNumericDateLocale,
  WESTERN_DATES,
} from '../../utils/localLanguageUtils.ts';
import type { CellDateFormat, CellTimeFormat, CellTypeObject } from '../tableTypes.ts';
import { AUTO_DECIMALS, DEFAULT_CURRENCY, getDefaultTypeObject } from './cellTypeDefinitions.ts';
import { isValidDateNumber, toStoredDate, toUtcDate } from './dateNumbers.ts';

export const DATE_OPTIONS = {
  NUMERIC: { year: 'numeric', month: 'numeric', day: 'numeric' },
  MEDIUM: { dateStyle: 'medium' },
  LONG: { dateStyle: 'long' },
  FULL: { dateStyle: 'full' },
  DAY_AND_MONTH: { month: 'short', day: 'numeric' },
} satisfies Partial<Record<CellDateFormat, Intl.DateTimeFormatOptions>>;

const TIME_OPTIONS = {
  TWELVE_HOUR: { hour: 'numeric', minute: '2-digit', hourCycle: 'h12' },
  TWELVE_HOUR_SECONDS: { hour: 'numeric', minute: '2-digit', second: '2-digit', hourCycle: 'h12' },
  TWENTY_FOUR_HOUR: { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' },
  TWENTY_FOUR_HOUR_SECONDS: { hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' },
} satisfies Partial<Record<CellTimeFormat, Intl.DateTimeFormatOptions>>;

export const CELL_DATE_FORMATS = [...Object.keys(DATE_OPTIONS), 'ISO', 'NONE'] as CellDateFormat[];
export const CELL_TIME_FORMATS = [...Object.keys(TIME_OPTIONS), 'NONE'] as CellTimeFormat[];

// Making a format costs far more than using it.
const byValue = { getCacheKey: (settings: unknown) => JSON.stringify(settings) };

const getNumberWriter = memoize(({ locale, ...options }: Intl.NumberFormatOptions & { locale: string }) => {
  const { format } = new Intl.NumberFormat(locale, options);
  const own = options.currency ? getLocalAmountSymbols(locale, options.currency) : undefined;
  if (!own || own.isClear) return format;

  const plain = getLocalNumberFormattingSymbols(locale);
  const separators = new Map([
    [own.thousandsSeparator, plain.thousandsSeparator],
    [own.decimalSeparator, plain.decimalSeparator],
  ]);
  return (amount: number) =>
    format(amount).replace(/(?<=\d)\D(?=\d)/g, (separator) => separators.get(separator) ?? separator);
}, byValue);

export const getDateFormat = memoize(
  ({ locale, ...options }: Intl.DateTimeFormatOptions & { locale: string }) =>
    new Intl.DateTimeFormat(locale, { ...options, ...WESTERN_DATES, timeZone: 'UTC' }),
  byValue,
);

export function formatDatePart(dateNumber: number, format: CellDateFormat, locale: string) {
  if (format === 'NONE') return '';
  if (format === 'ISO') return toStoredDate(dateNumber).slice(0, 10);
  const formatLocale = format === 'NUMERIC' ? getNumericDateLocale(locale) : locale;
  return getDateFormat({ locale: formatLocale, ...DATE_OPTIONS[format] }).format(toUtcDate(dateNumber));
}

export const formatTimePart = (dateNumber: number, format: CellTimeFormat, locale: string) =>
  format === 'NONE' ? '' : getDateFormat({ locale, ...TIME_OPTIONS[format] }).format(toUtcDate(dateNumber));

function formatDateTime(dateNumber: number, type: CellTypeObject, locale: string) {
  const date = formatDatePart(dateNumber, type.dateFormat ?? 'NUMERIC', locale);
  const time = formatTimePart(dateNumber, type.timeFormat ?? 'NONE', locale);
  return [date, time && type.timeInBrackets ? `(${time})` : time].filter(Boolean).join(' ');
}

function getDigitOptions({ name, decimals = AUTO_DECIMALS }: CellTypeObject): Intl.NumberFormatOptions {
  if (decimals !== AUTO_DECIMALS) return { minimumFractionDigits: +decimals, maximumFractionDigits: +decimals };
  if (name === 'CURRENCY') return {};
  // The significant digits keep a tiny number from showing as 0.
  const maximumFractionDigits = name === 'PERCENTAGE' ? 2 : 8;
  return { maximumFractionDigits, maximumSignificantDigits: 3, roundingPriority: 'morePrecision' };
}

function getStyleOptions({
  name,
  currency = DEFAULT_CURRENCY,
  currencyDisplay,
}: CellTypeObject): Intl.NumberFormatOptions {
  if (name === 'CURRENCY') return { style: 'currency', currency, currencyDisplay };
  return name === 'PERCENTAGE' ? { style: 'percent' } : {};
}

function formatNumber(amount: number, type: CellTypeObject, locale: string) {
  const write = getNumberWriter({
    locale,
    useGrouping: !!type.thousandsSeparator,
    signDisplay: 'negative',
    ...getStyleOptions(type),
    ...getDigitOptions(type),
  });
  return type.accounting && amount < 0 ? `(${write(-amount)})` : write(amount);
}

/** A number as a cell of this type shows it. Options that the cell does not have are as the type's menu shows them. */
export function formatCellValue(amount: number, given: CellTypeObject, locale: string): string {
  const type = { ...getDefaultTypeObject(given.name), ...given };
  try {
    const isDate = type.name === 'DATE_TIME' && isValidDateNumber(amount);
    return (isDate ? formatDateTime : formatNumber)(amount, type, locale);
  } catch {
    // The platform throws at stored options that it does not know.
    return String(amount);
  }
}
