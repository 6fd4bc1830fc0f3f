/*
 * Checks that amounts and dates formatted for a locale on offer are understood when the same text
 * is read as table input. The two helpers format samples, parse the texts and return those that
 * don't come back as they were. The test collects these over the whole list and expects none, so a
 * failure names every misread text at once.
 */
import { expect, it } from 'vitest';
import { toDateNumber } from '#common/table/cellTypes/dateNumbers.ts';
import { formatCellValue } from '#common/table/cellTypes/formatCellValue.ts';
import { parseTableDateTime } from '#common/table/cellTypes/tableInputDateUtils.ts';
import { stringShouldFormatAsType } from '#common/table/cellTypes/tableInputGeneralUtils.ts';
import type { CellTypeObject } from '#common/table/tableTypes.ts';
import { formatDateTimeText } from '#common/utils/dateText.ts';
import { getLanguageOptions } from './languageOptions.ts';

/**
 * The sign, the repeated thousands separator and the decimal separator must survive the round trip
 * for this value to come back.
 */
const AMOUNT = -1234567.5;
const AMOUNT_TYPES: CellTypeObject[] = [
  { name: 'NUMBER', thousandsSeparator: true },
  { name: 'PERCENTAGE' },
  { name: 'CURRENCY', currency: 'EUR' },
  { name: 'CURRENCY', currency: 'USD' },
  { name: 'CURRENCY', currency: 'CHF' },
];
/**
 * A day of 24 can't pass for a month, so a reader that swaps the two can't return the same date.
 */
const DAY = toDateNumber(2026, 12, 24);
const DATE_TYPES: CellTypeObject[] = [
  { name: 'DATE_TIME', dateFormat: 'MEDIUM' },
  { name: 'DATE_TIME', dateFormat: 'LONG' },
  { name: 'DATE_TIME', dateFormat: 'FULL' },
];

/**
 * A text that isn't recognised counts as misread too: `amount` is then undefined and differs from
 * the number sought.
 */
function findMisread(locale: string, amount: number, types: CellTypeObject[]) {
  const texts = types.map((type) => formatCellValue(amount, type, locale));
  return texts.filter((text) => stringShouldFormatAsType(text, { locale })?.amount !== amount);
}

/**
 * Returns a list of one text or none, so that it can be spread like the result of `findMisread`.
 * The afternoon time tests the twelve-hour marker: if 3:04 PM were read without it, the result
 * would be 03:04 and the text would be reported.
 */
function findMisreadDates(locale: string) {
  const text = formatDateTimeText(new Date('2024-05-03T15:04Z'), { hasTime: true, useTwelveHour: true }, locale);
  return parseTableDateTime(text, locale)?.numericDateTimeString === '2024-05-03 15:04' ? [] : [text];
}

it('offers only languages in which a table reads back what it writes', () => {
  // All of a locale is read in one go: the platform keeps what it knows of the last ones at hand.
  const locales = getLanguageOptions().map(({ id }) => id || 'en-US');
  // A locale is compared with the one before it: `de-CH` right after `de-AT` is no new language
  // and skips the dates with names. The first has no predecessor and counts as new. If the locales
  // of a language were not adjacent, its names would merely be tested again.
  const misread = locales.flatMap((locale, index) => {
    // The names of months and weekdays go with the language, not with the region.
    const isNewLanguage = locales[index - 1]?.split('-')[0] !== locale.split('-')[0];
    return [
      ...findMisreadDates(locale),
      ...findMisread(locale, AMOUNT, AMOUNT_TYPES),
      ...(isNewLanguage ? findMisread(locale, DAY, DATE_TYPES) : []),
    ].map((text) => `${locale}: ${text}`);
  });
  expect(misread).toEqual([]);
});
