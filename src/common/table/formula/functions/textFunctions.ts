/*
 * Supplies the text functions of formulas as a table from name to signature and calculation.
 * Arguments are turned into texts, counts or positions first, and a count or position that is too
 * low fails with #VALUE!. Positions start at 1 for the user, and texts are cut as lists from
 * `toCharacters` rather than by string index. Results that can grow are checked for length, mostly
 * by way of `joinTexts`. TEXT and FIXED hand their numbers to the format writer.
 */
import {
  catchFormulaError,
  checkTextLength,
  fail,
  getReaderSymbols,
  isError,
  isNumeric,
  toBoolean,
  toCharacters,
  toInteger,
  toMatrix,
  toNumber,
  toScalar,
  toText,
  unlessError,
  type Value,
} from '../formulaValues.ts';
import { joinTexts } from '../operators.ts';
import { define, type FormulaFunctions, getCells } from './formulaFunction.ts';
import { writeNumberInFormat, writeTextInFormat } from './writeInFormat.ts';

/**
 * Reads a whole number that must not lie below `least`: 0 suits lengths, 1 suits positions and
 * occurrences.
 */
function toCount(value: Value, least = 0) {
  const count = toInteger(value);
  return count < least ? fail('#VALUE!', `A number is less than ${least}`) : count;
}

/**
 * Turns a position from 1 into an index from 0, so position 1 gives 0 and position 0 fails.
 */
const toOffset = (position: Value) => toCount(position, 1) - 1;

const ofText = (convert: (text: string) => Value) => define('text', (text) => convert(toText(text)));

/**
 * `prepare` is applied to both texts, so that SEARCH can ignore case by lowering them while FIND
 * leaves them alone.
 */
const finding = (prepare: (text: string) => string) =>
  define('wanted, text, [start]', (wanted, text, start = 1) => {
    const searched = prepare(toText(text));
    // `start` counts characters but `indexOf` counts string units, and one character can take two.
    // The length of the skipped text converts the one into the other.
    const skipped = toCharacters(searched).slice(0, toOffset(start)).join('');
    const index = searched.indexOf(prepare(toText(wanted)), skipped.length);
    // The position counts from the start of the whole text, not from `start`: "a" in "banana" from
    // 3 is found at index 3 and gives 4.
    return index < 0 ? fail('#VALUE!', 'The text was not found') : toCharacters(searched.slice(0, index)).length + 1;
  });

function substitute(text: Value, old: Value, added: Value, occurrence?: Value) {
  // Splitting by an empty text would cut between all units, so an empty `old` leaves the text in
  // one part.
  const parts = toText(old) ? toText(text).split(toText(old)) : [toText(text)];
  if (occurrence === undefined) return joinTexts(parts, toText(added));
  const place = toCount(occurrence, 1);
  // Replacing occurrence 2 of "-" in "a-b-c" by "+" makes the sides "a-b" and "c", joined as
  // "a-b+c". With an occurrence beyond the last, the second side is empty and must go, or the new
  // text would be added at the end.
  const sides = [parts.slice(0, place), parts.slice(place)].filter((side) => side.length > 0);
  return joinTexts(
    sides.map((side) => side.join(toText(old))),
    toText(added),
  );
}

function writeInFormat(value: Value, format: Value) {
  if (/^(general|@)$/i.test(toText(format))) return toText(value);
  const number = catchFormulaError(() => toNumber(value));
  // A boolean is written as text even if it can be read as a number.
  const isText = isError(number) || typeof toScalar(value) === 'boolean';
  return isText ? writeTextInFormat(toText(value), toText(format)) : writeNumberInFormat(number, toText(format));
}

/**
 * `toFixed` takes no more than 100 places, and the format below gets one "0" for each.
 */
const MAX_PLACES = 100;

/** A negative number of places rounds before the point. */
function writeFixed(value: Value, places: Value = 2, hasNoCommas: Value = false) {
  const [number, count] = [toNumber(value), Math.min(toInteger(places), MAX_PLACES)];
  const step = 10 ** Math.max(0, -count);
  // 1250 with -2 places has step 100: 12.5 rounds to 13 and gives 1300. Rounding the size makes
  // -1250 give -1300.
  const rounded = count < 0 ? Math.sign(number) * Math.round(Math.abs(number) / step) * step : number;
  const { thousandsSeparator, decimalSeparator } = getReaderSymbols();
  // The format is built with the reader's own separators, because the writer tries that reading of
  // a format first.
  const whole = toBoolean(hasNoCommas) ? '0' : `#${thousandsSeparator}##0`;
  const format = count > 0 ? whole + decimalSeparator + '0'.repeat(count) : whole;
  return writeNumberInFormat(rounded, format);
}

function getCharacter(code: Value) {
  // Codes from 0xD800 to 0xDFFF are halves of a surrogate pair and no characters by themselves.
  // Above 0x10FFFF, `String.fromCodePoint` would throw an error that is not a formula error.
  const isHalf = toInteger(code) >= 0xd800 && toInteger(code) < 0xe000;
  if (toInteger(code) < 1 || toInteger(code) > 0x10ffff || isHalf)
    fail('#VALUE!', 'There is no character of this code');
  return String.fromCodePoint(toInteger(code));
}

const getFirstCell = (value: Value) => unlessError(toMatrix(value)[0][0]);

/**
 * RIGHT handles a count of 0 apart, since `slice(-0)` would return the whole text. MID uses what
 * `splice` removes: start 2 and count 3 take "orm" from "formula". REPLACE uses what `toSpliced`
 * leaves, with the new text put in.
 */
export const TEXT_FUNCTIONS: FormulaFunctions = {
  CONCATENATE: define('text, …', (...texts) => joinTexts(getCells(...texts).map(toText))),
  TEXTJOIN: define('separator, skip empty, text, …', (separator, skipsEmpty, ...values) => {
    const texts = getCells(...values).map(toText);
    return joinTexts(toBoolean(skipsEmpty) ? texts.filter(Boolean) : texts, toText(separator));
  }),
  LEN: ofText((text) => toCharacters(text).length),
  LOWER: ofText((text) => text.toLowerCase()),
  UPPER: ofText((text) => text.toUpperCase()),
  PROPER: ofText((text) => text.toLowerCase().replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase())),
  TRIM: ofText((text) => text.trim().replace(/ +/g, ' ')),
  LEFT: define('text, [count]', (text, count = 1) => toCharacters(text).slice(0, toCount(count)).join('')),
  RIGHT: define('text, [count]', (text, count = 1) =>
    toCount(count) === 0 ? '' : toCharacters(text).slice(-toCount(count)).join(''),
  ),
  MID: define('text, start, count', (text, start, count) =>
    toCharacters(text).splice(toOffset(start), toCount(count)).join(''),
  ),
  REPLACE: define('text, start, count, new text', (text, start, count, added) =>
    joinTexts(toCharacters(text).toSpliced(toOffset(start), toCount(count), toText(added))),
  ),
  SUBSTITUTE: define('text, old text, new text, [occurrence]', substitute),
  REPT: define('text, count', (text, count) => {
    // The check comes before the text is built. An empty text counts as one character, so that its
    // count is limited too.
    checkTextLength(Math.max(1, toText(text).length) * toCount(count));
    return toText(text).repeat(toCount(count));
  }),
  FIND: finding((text) => text),
  SEARCH: finding((text) => text.toLowerCase()),
  EXACT: define('text, text', (a, b) => toText(a) === toText(b)),
  VALUE: define('text', toNumber),
  TEXT: define('value, format', writeInFormat),
  FIXED: define('number, [places], [no commas]', writeFixed),
  CHAR: define('code', getCharacter),
  CODE: ofText((text) => text.codePointAt(0) ?? fail('#VALUE!', 'The text is empty')),
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what the function removes
  CLEAN: ofText((text) => text.replace(/[\x00-\x1f]/g, '')),
  T: define('value', (value) => {
    const cell = getFirstCell(value);
    return typeof cell === 'string' ? cell : '';
  }),
  N: define('value', (value) => {
    const cell = getFirstCell(value);
    // TRUE gives 1, and whatever else is not numeric gives 0.
    return isNumeric(cell) ? toNumber(cell) : Number(cell === true);
  }),
};
