import { memoize } from 'es-toolkit';
import { getLocalNumberFormattingSymbols } from '../../utils/localLanguageUtils.ts';
import { stripCurrencySymbols } from './tableInputCurrencyUtils.ts';

const validNumberRegex = /^-?\d{1,3}(,\d{3})*(\.\d*)?$/;
export const validPercentageRegex = /%$/;
const DECIMAL_NUMBER = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i;

/** Codes and telephone numbers, which as a number would lose their zeros or their grouping: 007, +49 170 123 456. */
const CODE = /^(-?0[\s,]?\d|\+\d+\s)[\d\s,]*$/;

/** 12,34,567: in India only the last group has three digits. */
const INDIAN_GROUPS = /(?<![\d,])\d{1,2}(,\d{2})+,\d{3}(?![\d,])/;

const hasIndianGroups = memoize((locale: string) => {
  const parts = new Intl.NumberFormat(locale).formatToParts(100_000);
  return parts.filter(({ type }) => type === 'group').length > 1;
});

/** Digits, and the letters and signs of English in the full width that Japanese and Chinese input methods give them. */
const FOREIGN = /"[^"]*"|[\uff01-\uff5e\uffe0-\uffe6]|\p{Nd}/gu;

/** Arabic, Persian, Hindi, Bengali and Thai. */
const ZEROS = [...'٠۰०০๐'].map((zero) => zero.charCodeAt(0));

/** A number, a date or a formula as it would be typed on a western keyboard. What is quoted stays as it is. */
export const toWesternKeys = (text: string) =>
  text.replace(FOREIGN, (part) => {
    if (part.startsWith('"')) return part;
    const zero = ZEROS.find((code) => part.charCodeAt(0) >= code && part.charCodeAt(0) < code + 10);
    return zero === undefined ? part.normalize('NFKC') : String(part.charCodeAt(0) - zero);
  });

/** They go with Arabic and Persian digits, whatever the reader's locale. */
const ARABIC_SIGNS: Record<string, string> = { '٬': ',', '٫': '.', '٪': '%' };

export function convertToEnglishNumberFormatting(text: string, locale: string) {
  const { thousandsSeparator, decimalSeparator } = getLocalNumberFormattingSymbols(locale);
  // Some locales write a minus sign in place of the hyphen, or a direction mark in front of it.
  const english = { ...ARABIC_SIGNS, '−': '-', [thousandsSeparator]: ',', [decimalSeparator]: '.' };
  return Array.from(text.replace(/\p{Bidi_Control}/gu, ''), (character) => english[character] ?? character)
    .join('')
    .replace(INDIAN_GROUPS, (number) => (hasIndianGroups(locale) ? number.replaceAll(',', '') : number));
}

/** White space may set off thousands. Between other digits it parts numbers. */
function removeSpaces(text: string) {
  const joined = text.replace(/(?<=\d)\s(?=\d{3}(?!\d))/g, '');
  return /\d\s+\d/.test(joined) ? joined : joined.replace(/\s/g, '');
}

function removeNumberSymbols(text: string, defaultCurrency?: string) {
  const bare = removeSpaces(stripCurrencySymbols(text.replace(validPercentageRegex, ''), defaultCurrency));
  return validNumberRegex.test(bare) ? bare.replaceAll(',', '') : bare;
}

/** The number in a text with English separators, whatever sign of a unit goes with it. */
export function getIsInputNumber(text: string, defaultCurrency?: string): number | null {
  if (!/\d/.test(text) || text.includes('\n')) return null;
  const digits = removeNumberSymbols(text, defaultCurrency);
  const number = Number(digits);
  // As a number, a long serial number would lose its last digits.
  const isTooLong = /^\d+$/.test(digits) && !Number.isSafeInteger(number);
  return DECIMAL_NUMBER.test(digits) && Number.isFinite(number) && !isTooLong ? number : null;
}

export const isCode = (text: string) => CODE.test(text);

/** Drops the dust of binary fractions: 0.1 + 0.2 is 0.3. */
export const toSignificant = (number: number) => (Number.isInteger(number) ? number : Number(number.toPrecision(15)));
