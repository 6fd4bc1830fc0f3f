import type { CellFormattingOptions, CellTypeName, InputSettings } from '../tableTypes.ts';
import { getCurrencyFromString } from './tableInputCurrencyUtils.ts';
import { parseTableDateTime, readDateTime } from './tableInputDateUtils.ts';
import {
  convertToEnglishNumberFormatting,
  getIsInputNumber,
  isCode,
  toSignificant,
  toWesternKeys,
  validPercentageRegex,
} from './tableInputNumberUtils.ts';

export type TypingResult = {
  newCellType: CellTypeName;
  /** The value as it is stored. */
  newCellValue: string;
  /** The value as formulas see it: 0.5 for "50%", a number of days for a date. */
  amount: number;
  otherTypeOptions?: CellFormattingOptions;
};

export function typeAsNumber(text: string, defaultCurrency?: string): TypingResult | undefined {
  const amount = getIsInputNumber(text, defaultCurrency);
  if (amount === null || isCode(text)) return undefined;
  if (validPercentageRegex.test(text))
    return { newCellType: 'PERCENTAGE', newCellValue: text, amount: toSignificant(amount / 100) };

  const currency = getCurrencyFromString(text, defaultCurrency)?.currency;
  const number = { newCellValue: String(amount), amount };
  return currency
    ? { ...number, newCellType: 'CURRENCY', otherTypeOptions: { currency } }
    : { ...number, newCellType: 'NUMBER' };
}

/** An amount below zero as book-keepers write it, with the currency inside the brackets or beside them. */
const BRACKETED = /^([^-%\d(]*)\(([^-%]*)\)([^-%\d)]*)$/;
/** Their dash for no money: "$ -" or "- €". */
const DASHED = /^([^-+.,%\d]+)-$|^-([^-+.,%\d]+)$/;

function typeAsBookkeeping(text: string, defaultCurrency?: string): TypingResult | undefined {
  const bare = DASHED.test(text) ? text.replace('-', '0') : text.replace(BRACKETED, '$1$2$3');
  // A bare "(3)" is more likely a mark.
  const typed = bare !== text && /\D/.test(bare) ? typeAsNumber(bare, defaultCurrency) : undefined;
  if (!typed) return undefined;
  const amount = 0 - typed.amount;
  const otherTypeOptions = { ...typed.otherTypeOptions, accounting: true };
  return { ...typed, newCellValue: String(amount), amount, otherTypeOptions };
}

function typeAsDate(date: ReturnType<typeof readDateTime>): TypingResult | undefined {
  if (!date) return undefined;
  const { numericDateTimeString, dateNumber, options } = date;
  return {
    newCellType: 'DATE_TIME',
    newCellValue: numericDateTimeString,
    amount: dateNumber,
    otherTypeOptions: options,
  };
}

/** Reads what a user typed or pasted, with the separators of that user's locale. */
export function stringShouldFormatAsType(typed: string, settings: InputSettings) {
  const { locale, currency } = settings;
  const text = toWesternKeys(typed);
  const english = convertToEnglishNumberFormatting(text.trim(), settings);
  return (
    typeAsNumber(english, currency) ??
    typeAsBookkeeping(english, currency) ??
    typeAsDate(parseTableDateTime(text, locale))
  );
}

/** Reads a stored value, whose numbers and words are the same in every locale. */
export const readStoredText = (text: string, locale: string) =>
  typeAsNumber(text.trim()) ?? typeAsDate(readDateTime(text, locale));
