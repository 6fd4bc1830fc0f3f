import { memoize } from 'es-toolkit';
import { getLocalAmountSymbols, getLocalNumberFormattingSymbols } from '../../utils/localLanguageUtils.ts';
import type { InputSettings } from '../tableTypes.ts';
import { stripCurrencySymbols, writeCurrencyCodes } from './tableInputCurrencyUtils.ts';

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

const toCode = (character: string) => character.codePointAt(0) ?? 0;

/** Digits, and English letters and punctuation in the full width that Japanese and Chinese input methods give them. */
const FOREIGN = /"[^"]*"|[\uff01-\uff5e\uffe0-\uffe6]|\p{Nd}/gu;

/** Arabic, Persian, Hindi, Bengali, Thai, Tibetan, Burmese, N’Ko, Santali and Chakma. */
const ZEROS = [...'٠۰०০๐༠၀߀᱐𑄶'].map(toCode);

/** A number, a date or a formula as it would be typed on a western keyboard. What is quoted stays as it is. */
export const toWesternKeys = (text: string) =>
  text.replace(FOREIGN, (part) => {
    if (part.startsWith('"')) return part;
    const code = toCode(part);
    const zero = ZEROS.find((each) => code >= each && code < each + 10);
    return zero === undefined ? part.normalize('NFKC') : String(code - zero);
  });

/** They go with Arabic and Persian digits, whatever the reader's locale. */
const ARABIC_SIGNS: Record<string, string> = { '٬': ',', '٫': '.', '٪': '%' };

const APOSTROPHES = ["'", '’'];

/** The separators and signs of numbers and amounts, with the English ones. White space needs none: see `removeSpaces`. */
const getEnglishSigns = memoize((locale: string) => {
  const { thousandsSeparator, decimalSeparator } = getLocalNumberFormattingSymbols(locale);
  const amounts = getLocalAmountSymbols(locale, 'EUR');
  const separators = amounts.isClear ? [thousandsSeparator, amounts.thousandsSeparator] : [thousandsSeparator];
  const signs = new Map(Object.entries({ ...ARABIC_SIGNS, '−': '-' }));
  for (const separator of separators)
    for (const sign of APOSTROPHES.includes(separator) ? APOSTROPHES : separator.trim()) signs.set(sign, ',');
  return signs.set(decimalSeparator, '.');
});

/** Some languages write the percent sign first. */
const LEADING_PERCENT = /^([+-]?)%\s*([+-]?\d.*)$/;
/** Frisian writes the minus sign of an amount last. */
const TRAILING_MINUS = /^([^\d-]+\d[\d,]*\.\d+)-$/;

export function convertToEnglishNumberFormatting(text: string, settings: InputSettings) {
  const { locale } = settings;
  const signs = getEnglishSigns(locale);
  // Some locales write a minus sign in place of the hyphen, or a direction mark in front of it.
  const bare = writeCurrencyCodes(text.replace(/\p{Bidi_Control}/gu, ''), settings);
  return Array.from(bare, (character) => signs.get(character) ?? character)
    .join('')
    .replace(LEADING_PERCENT, '$1$2%')
    .replace(TRAILING_MINUS, '-$1')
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
