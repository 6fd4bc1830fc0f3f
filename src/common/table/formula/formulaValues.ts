import { isEqualJson } from '../../utils/equality.ts';
import { getLocalNumberFormattingSymbols } from '../../utils/localLanguageUtils.ts';
import { fromStoredDate, isValidDateNumber, toStoredDate, toTimeOfDay } from '../cellTypes/dateNumbers.ts';
import { readDateTime } from '../cellTypes/tableInputDateUtils.ts';
import {
  convertToEnglishNumberFormatting,
  getIsInputNumber,
  toSignificant,
  validPercentageRegex,
} from '../cellTypes/tableInputNumberUtils.ts';

const ERROR_MESSAGES = {
  '#DIV/0!': "Numbers can't be divided by zero",
  '#CYCLE!': 'Circular reference detected',
  '#REF!': 'The formula refers to a cell that is not in the table',
  '#NAME?': 'Unknown name',
  '#VALUE!': 'A value is of the wrong kind',
  '#NUM!': 'The result is not a valid number',
  '#N/A': 'No matching value was found',
  '#ERROR!': 'The formula could not be read',
};

type FormulaErrorCode = keyof typeof ERROR_MESSAGES;

/** The error is thrown while an operation runs, and from then on a value like any other. */
export class FormulaError extends Error {
  readonly code: FormulaErrorCode;

  constructor(code: FormulaErrorCode, message = ERROR_MESSAGES[code]) {
    super(message);
    this.code = code;
  }
}

/** A time is one of the day, a duration may be of any length. */
export type Unit = { kind: 'date' | 'dateTime' | 'time' | 'duration' | 'percent' | 'currency'; currency?: string };
/** A number that passes its meaning on to what is calculated from it. */
type Quantity = { amount: number; unit: Unit };

/** Null is an empty cell. */
export type Scalar = null | boolean | string | number | Quantity | FormulaError;
/** What a reference gives: rows of cells, even for a single one. */
export type Matrix = Scalar[][];
export type Value = Scalar | Matrix;

export function fail(code: FormulaErrorCode, message?: string): never {
  throw new FormulaError(code, message);
}

export function catchFormulaError<Result>(compute: () => Result): Result | FormulaError {
  try {
    return compute();
  } catch (error) {
    if (error instanceof FormulaError) return error;
    throw error;
  }
}

export const isError = (value: Value | undefined): value is FormulaError => value instanceof FormulaError;
const isQuantity = (value: Value | undefined): value is Quantity =>
  typeof value === 'object' && value !== null && 'unit' in value;
export const isNumeric = (value: Value | undefined): value is number | Quantity =>
  typeof value === 'number' || isQuantity(value);
export const isDateUnit = (unit?: Unit) => unit?.kind === 'date' || unit?.kind === 'dateTime';

export const isTimeUnit = (unit?: Unit) => unit?.kind === 'time' || unit?.kind === 'duration';

export const isSameScalar = (a: Scalar, b: Scalar) =>
  isError(a) && isError(b) ? a.code === b.code && a.message === b.message : isEqualJson(a, b);

export const toMatrix = (value: Value): Matrix => (Array.isArray(value) ? value : [[value]]);

/** The one value where one is expected. An error stays a value. */
export function toScalar(value: Value | undefined): Scalar {
  if (!Array.isArray(value)) return value ?? null;
  const cells = value.flat();
  return cells.length === 1 ? cells[0] : new FormulaError('#VALUE!', 'A range is used where one value is expected');
}

export function unlessError(value: Value | undefined) {
  if (typeof value === 'number') return value;
  const scalar = toScalar(value);
  if (isError(scalar)) throw scalar;
  return scalar;
}

export function getUnit(value: Value | undefined) {
  const scalar = toScalar(value);
  return isQuantity(scalar) ? scalar.unit : undefined;
}

export function withUnit(amount: number, unit?: Unit): number | Quantity {
  if (!Number.isFinite(amount)) fail('#NUM!');
  return unit ? { amount, unit } : amount;
}

/** Whoever reads the table that is being calculated. Each calculation sets it, and runs without a pause. */
let readerLocale = 'en-US';
/** What the reader's clock shows, as a date number. */
let readerTime = 0;

export function setReader(locale: string, time: number) {
  readerLocale = locale;
  readerTime = time;
}

export const getReaderLocale = () => readerLocale;
export const getReaderTime = () => readerTime;
export const getReaderSymbols = () => getLocalNumberFormattingSymbols(readerLocale);

/** Gives a number with the reader's separators English ones. Any other text, also an English number, stays. */
export function toEnglishNumber(text: string) {
  const english = convertToEnglishNumberFormatting(text, { locale: readerLocale });
  return getIsInputNumber(english) === null ? text : english;
}

/** Reads a date or time in a text as its reader would type it into a cell, or else as in English. */
export function readDate(text: string) {
  const date = readDateTime(text, readerLocale) ?? readDateTime(text, 'en-US');
  return date?.options.dateFormat === 'NONE' ? toTimeOfDay(date.dateNumber) : date?.dateNumber;
}

export function toNumber(value: Value | undefined): number {
  if (typeof value === 'number') return value;
  const scalar = unlessError(value);
  if (isQuantity(scalar)) return scalar.amount;
  if (typeof scalar !== 'string' || scalar === '') return Number(scalar);

  const number =
    fromStoredDate(scalar) ??
    getIsInputNumber(toEnglishNumber(scalar)) ??
    readDate(scalar) ??
    fail('#VALUE!', 'Text is used as a number');
  return validPercentageRegex.test(scalar) ? number / 100 : number;
}

export const toInteger = (value: Value | undefined) => Math.trunc(toNumber(value));

export function toText(value: Value | undefined): string {
  const scalar = unlessError(value);
  if (typeof scalar === 'boolean') return scalar ? 'TRUE' : 'FALSE';
  if (!isNumeric(scalar)) return scalar ?? '';
  const amount = toNumber(scalar);
  return isDateUnit(getUnit(scalar)) && isValidDateNumber(amount)
    ? toStoredDate(amount)
    : String(toSignificant(amount)).replace('.', getReaderSymbols().decimalSeparator);
}

/** The characters that positions and lengths count. An emoji is one, though the platform stores two units for it. */
export const toCharacters = (value: Value | undefined) => [...toText(value)];

export function toBoolean(value: Value | undefined): boolean {
  const scalar = unlessError(value);
  if (typeof scalar === 'string' && /^(true|false)$/i.test(scalar)) return scalar.toLowerCase() === 'true';
  return toNumber(scalar) !== 0;
}

const MAX_TEXT_LENGTH = 32_767;

/** A text that doubles from cell to cell would soon fill the memory of everybody who opens the board. */
export function checkTextLength(length: number) {
  if (length > MAX_TEXT_LENGTH) fail('#VALUE!', 'The text is too long');
}

/** Numbers come before texts, and those before truth values. */
export const getRank = (scalar: Scalar) => (isNumeric(scalar) ? 0 : typeof scalar === 'string' ? 1 : 2);

/** Negative, zero or positive. Case does not count, and an empty cell is the zero of whatever it meets. */
export function compare(left: Value, right: Value): number {
  const [a, b] = [unlessError(left), unlessError(right)];
  if (a !== null && b !== null && getRank(a) !== getRank(b)) return getRank(a) - getRank(b);
  if (typeof (a ?? b) === 'string') return toText(a).localeCompare(toText(b), 'en', { sensitivity: 'accent' });
  const [x, y] = [toNumber(a), toNumber(b)];
  // Rounding takes long, and matters only for numbers that are all but equal.
  return Math.abs(x - y) > Math.abs(x) * 1e-12 ? x - y : toSignificant(x) - toSignificant(y);
}
