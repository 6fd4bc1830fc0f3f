import { escapeRegExp, memoize, range, uniq } from 'es-toolkit';

const FIRST_DAY = new Date(2000, 0, 1);

// Dates are western in every locale: the months of other calendars do not line up with those of `Date`.
export const WESTERN_DATES = { calendar: 'gregory', numberingSystem: 'latn' };

function getNames(dates: Date[], locale: string, options: Intl.DateTimeFormatOptions): string[] {
  const { format } = new Intl.DateTimeFormat(locale, { ...options, ...WESTERN_DATES });
  return dates.map((date) => format(date).toLowerCase());
}

const withoutFullStop = (name: string) => name.replace('.', '');

export const getLocalMonths = memoize((locale: string) => {
  const months = range(12).map((month) => new Date(2000, month, 1));
  return {
    short: getNames(months, locale, { month: 'short' }).map(withoutFullStop),
    long: getNames(months, locale, { month: 'long' }),
    monthUS: getNames(months, 'en-US', { month: 'long' }),
  };
});

/** The names of the weekdays, Saturday first. */
export const getLocalWeekdays = memoize((locale: string) => {
  const days = range(1, 8).map((day) => new Date(2000, 0, day));
  return {
    short: getNames(days, locale, { weekday: 'short' }).map(withoutFullStop),
    long: getNames(days, locale, { weekday: 'long' }),
  };
});

/** The names as they are written in a date. Beside a day, some languages give the month another ending. */
export const getDateNames = memoize((locale: string) => {
  const createFormat = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(locale, { ...options, ...WESTERN_DATES, timeZone: 'UTC' });
  const monthDates = range(12).map((month) => Date.UTC(2000, month, 1));
  const weekDates = range(2, 9).map((day) => Date.UTC(2000, 0, day));
  const months = monthDates.map(createFormat({ month: 'long' }).format);
  const besideDay = createFormat({ month: 'long', day: 'numeric' });

  return {
    months,
    monthsBesideDay: monthDates.map((date, index) => {
      const name = besideDay.formatToParts(date).find(({ type }) => type === 'month')?.value;
      // Where months are numbered, the word for "month" is no part of it.
      return name && !Number(name) ? name : months[index];
    }),
    shortMonths: monthDates.map(createFormat({ month: 'short' }).format).map(withoutFullStop),
    /** From Sunday on. */
    weekdays: weekDates.map(createFormat({ weekday: 'long' }).format),
    shortWeekdays: weekDates.map(createFormat({ weekday: 'short' }).format).map(withoutFullStop),
  };
});

/** The words between the parts of a written date, such as the Spanish "de". */
export const getConnectingDateWords = memoize((locale: string): string[] => {
  const pieces = FIRST_DAY.toLocaleDateString(locale, { dateStyle: 'long', ...WESTERN_DATES })
    .toLowerCase()
    .replace(',', '')
    .split(' ');
  if (pieces.length <= 1) return [];
  const names = [getLocalMonths(locale), getLocalWeekdays(locale)].flatMap(({ short, long }) => [...short, ...long]);
  return uniq(pieces).filter((piece) => !names.includes(piece) && Number.isNaN(Number(piece)));
});

function getSeparators(locale: string, options?: Intl.NumberFormatOptions) {
  const parts = new Intl.NumberFormat(locale, { useGrouping: true, ...options }).formatToParts(1000.1);
  const getSymbol = (type: string) => parts.find((part) => part.type === type)?.value;
  return { thousandsSeparator: getSymbol('group') ?? ',', decimalSeparator: getSymbol('decimal') ?? '.' };
}

export const getLocalNumberFormattingSymbols = memoize((locale: string) => getSeparators(locale));

/**
 * Some locales have other separators for amounts than for plain numbers. They are not clear where a
 * character then means both: nobody could tell whether "1.500" is 1500 or 1.5.
 */
export function getLocalAmountSymbols(locale: string, currency: string) {
  const plain = getLocalNumberFormattingSymbols(locale);
  // Some currencies have no decimals by themselves.
  const own = getSeparators(locale, { style: 'currency', currency, minimumFractionDigits: 1 });
  const isClear =
    own.thousandsSeparator !== plain.decimalSeparator &&
    own.decimalSeparator !== plain.thousandsSeparator &&
    ['.', plain.decimalSeparator].includes(own.decimalSeparator);
  return { ...own, isClear };
}

/** Whether the locale writes the month before the day. */
export const useUSDateFormat = memoize((locale: string): boolean => {
  const order = new Intl.DateTimeFormat(locale).formatToParts(FIRST_DAY).map((part) => part.type);
  return order.indexOf('month') < order.indexOf('day');
});

const getWesternFormat = memoize(
  (locale: string) => new Intl.DateTimeFormat(locale, { ...WESTERN_DATES, timeZone: 'UTC' }),
);

/** The locale for dates in numbers. Some write year, day and month, which would be read as year, month and day. */
export const getNumericDateLocale = memoize((locale: string): string => {
  const parts = getWesternFormat(locale).formatToParts(FIRST_DAY);
  const order = parts.flatMap(({ type }) => (type === 'literal' ? [] : type)).join();
  return order === 'year,day,month' ? 'sv-SE' : locale;
});

export const getNumericDateFormat = (locale: string) => getWesternFormat(getNumericDateLocale(locale));

/** Matches what `getNumericDateFormat` writes, with the words that some locales put between or after the numbers. */
export const getNumericDatePattern = memoize((locale: string): RegExp => {
  const parts = getNumericDateFormat(locale).formatToParts(FIRST_DAY);
  const source = parts.map(({ type, value }) =>
    type === 'literal'
      ? escapeRegExp(value.replace(/\p{Bidi_Control}/gu, '')).replace(/\s/g, '\\s')
      : `(?<${type}>\\d+)`,
  );
  return new RegExp(`^${source.join('')}(?: (?<time>[\\d:]+(?: ?[ap]m)?))?$`, 'i');
});
