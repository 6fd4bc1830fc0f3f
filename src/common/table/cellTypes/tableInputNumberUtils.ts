import { getLocalNumberFormattingSymbols } from '../../utils/localLanguageUtils.ts';
import { stripCurrencySymbols } from './tableInputCurrencyUtils.ts';

const validNumberRegex = /^-?\d{1,3}(,\d{3})*(\.\d*)?$/;
export const validPercentageRegex = /%$/;
const DECIMAL_NUMBER = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i;

export function convertToEnglishNumberFormatting(text: string, locale: string) {
  const { thousandsSeparator, decimalSeparator } = getLocalNumberFormattingSymbols(locale);
  const english = { [thousandsSeparator]: ',', [decimalSeparator]: '.' };
  return Array.from(text, (character) => english[character] ?? character).join('');
}

function removeNumberSymbols(text: string, defaultCurrency?: string) {
  const bare = stripCurrencySymbols(text.replace(validPercentageRegex, ''), defaultCurrency).replace(/\s/g, '');
  return validNumberRegex.test(bare) ? bare.replaceAll(',', '') : bare;
}

/** The number in a text with English separators, whatever sign of a unit goes with it. */
export function getIsInputNumber(text: string, defaultCurrency?: string): number | null {
  if (!/\d/.test(text) || text.includes('\n')) return null;
  const digits = removeNumberSymbols(text, defaultCurrency);
  const number = Number(digits);
  // A long serial number would lose its last digits.
  const isTooLong = /^\d+$/.test(digits) && !Number.isSafeInteger(number);
  return DECIMAL_NUMBER.test(digits) && Number.isFinite(number) && !isTooLong ? number : null;
}

/** Without the dust of binary fractions: 0.1 + 0.2 is 0.3. */
export const toSignificant = (number: number) => (Number.isInteger(number) ? number : Number(number.toPrecision(15)));
