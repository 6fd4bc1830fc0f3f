/*
 * Writes a number or a text as a format string such as `#,##0.00` describes. The format is cut
 * into parts and sections, one section is chosen by the number, and its symbols decide whether it
 * is written as a date, a fraction or a plain number. Plain numbers and fractions are written from
 * their size, and the minus is added at the very end. Separators are first brought into English
 * form, so that the writing steps know one notation, and the reader's own are put in on output. A
 * text uses the fourth section alone.
 */
import { getDateNames } from '#common/utils/localLanguageUtils.ts';
import { isValidDateNumber, toUtcDate } from '../../cellTypes/dateNumbers.ts';
import { toSignificant } from '../../cellTypes/tableInputNumberUtils.ts';
import { fail, getReaderLocale, getReaderSymbols } from '../formulaValues.ts';
import { BINARY_OPERATIONS, joinTexts } from '../operators.ts';
import type { BinaryOperator } from '../parseFormula.ts';

/** A piece of a format such as `#,##0.00 "kg"`. What stands in quotes or after a backslash means itself. */
type Part = {
  /**
   * Lower case for date symbols and exponents, and empty for a condition, which writes nothing.
   */
  text: string;
  /**
   * Keeps a quoted "0" or ";" from acting as a symbol: `is` and `isDatePart` reject such parts.
   */
  isLiteral?: boolean;
  /** Which numbers the section is for, as its brackets say: `[<=100]`. */
  test?: (number: number) => boolean;
};

/**
 * The order of the alternatives matters: "am/pm" must come before "m+", and the single character
 * stands last to catch the rest. A quotation mark that is never closed takes all that follows it.
 */
const PART = /"([^"]*)"?|\\(.)|_.|\*.|\[([^\]]*)\]|am\/pm|a\/p|y+|m+|d+|h+|s+|e[+-]|./gis;
const DATE_PART = /^(\[(h+|m+|s+)\]|am\/pm|a\/p|y+|m+|d+|h+|s+)$/;
const EXPONENTS = ['e+', 'e-'];
/**
 * Takes what stands between "$" and the first "-", so `[$€-407]` gives "€".
 */
const CURRENCY = /^\$([^-]*)/;
const CONDITION = /^(<=|>=|<>|<|>|=)(-?\d+(?:[.,]\d+)?)$/;

const SECONDS_PER_DAY = 86_400;

/**
 * Returns an empty list for a piece that writes nothing, which `flatMap` then drops.
 */
function readPart([text, quoted, escaped, bracketed]: RegExpMatchArray): Part | [] {
  // Compared with undefined, since a pair of quotes with nothing inside captures an empty text.
  if (quoted !== undefined || escaped !== undefined) return { text: quoted ?? escaped, isLiteral: true };
  // The width of a character, a filling, and in brackets a colour are matters of a cell's look.
  if (text.length > 1 && text.startsWith('_')) return { text: ' ', isLiteral: true };
  // A "*" at the very end of a format has nothing to fill with and stands for itself, as does "_".
  if (text.length > 1 && text.startsWith('*')) return [];
  const symbols = text.toLowerCase();
  // Must come before the brackets are looked at, or `[h]` would be dropped like a colour.
  if (DATE_PART.test(symbols) || EXPONENTS.includes(symbols)) return { text: symbols };
  if (bracketed === undefined) return { text };
  const [, comparison, limit] = CONDITION.exec(bracketed) ?? [];
  if (comparison) {
    // The formula operators do the comparing, so a condition treats numbers as a formula would.
    // The limit may have a decimal comma: `[<=2,5]` compares with 2.5.
    const holds = BINARY_OPERATIONS[comparison as BinaryOperator];
    return { text: '', test: (number) => holds(number, Number(limit.replace(',', '.'))) === true };
  }
  const currency = CURRENCY.exec(bracketed)?.[1];
  return currency ? { text: currency, isLiteral: true } : [];
}

const MAX_FORMAT_LENGTH = 255;

/** A format has sections for numbers above zero, below it, for zero, and for texts. */
function readSections(format: string): Part[][] {
  if (format.length > MAX_FORMAT_LENGTH) fail('#VALUE!', 'The format is too long');
  // Starts with one section, so that even an empty format has a first one to fall back on.
  const sections: Part[][] = [[]];
  for (const part of [...format.matchAll(PART)].flatMap(readPart)) {
    // "0;-0" makes two sections, while a ";" in quotes stays in its section as text.
    if (part.text === ';' && !part.isLiteral) sections.push([]);
    else sections[sections.length - 1].push(part);
  }
  return sections;
}

const is = (part: Part | undefined, ...symbols: string[]) => !!part && !part.isLiteral && symbols.includes(part.text);
const isDigit = (part: Part) => is(part, '0', '#', '?');
const isDatePart = (part: Part) => !part.isLiteral && DATE_PART.test(part.text);

/** A format's part for numbers with English separators: groups of three places before the point, and commas last. */
const ENGLISH_PLACES = /^[0#?]*(,[0#?]{3})*(\.0*[#?]*)?,*$/;

/**
 * Reduces a format to its places and separators before any exponent, so `#,##0.00 "kg"` gives
 * "#,##0.00". The patterns for separators are tested on this text.
 */
function getPlaces(parts: Part[]) {
  const exponentAt = parts.findIndex((part) => is(part, ...EXPONENTS));
  const mantissa = exponentAt < 0 ? parts : parts.slice(0, exponentAt);
  return mantissa.map((part) => (is(part, '0', '#', '?', '.', ',') ? part.text : '')).join('');
}

const swapSeparators = (parts: Part[]) =>
  parts.map((part) => (is(part, '.') ? { text: ',' } : is(part, ',') ? { text: '.' } : part));

/**
 * A format has the separators of whoever wrote it, and is shown to people with others. What can be read in two ways,
 * such as "0,000", is read as its reader would write it.
 */
function toEnglishSeparators(parts: Part[]): Part[] {
  const { thousandsSeparator, decimalSeparator } = getReaderSymbols();
  // Some readers' thousands are set off by a no-break space. A plain space in the format is then
  // accepted as well.
  const isSpaced = /\s/.test(thousandsSeparator);
  const setsOffThousands = (part: Part, index: number) =>
    (is(part, thousandsSeparator) || (isSpaced && is(part, ' '))) &&
    /^[0#?]{3}$/.test(getPlaces(parts.slice(index + 1, index + 4))) &&
    index > 0 &&
    isDigit(parts[index - 1]);
  // For a reader with a decimal comma, "#.##0,00" becomes "#,##0.00". The tests look at the
  // original `parts`, because the swapped ones no longer show the reader's separators.
  const own = (decimalSeparator === ',' ? swapSeparators(parts) : parts).map((part, index) => {
    if (is(parts[index], decimalSeparator)) return { text: '.' };
    return setsOffThousands(parts[index], index) ? { text: ',' } : part;
  });
  // No English comma stands before two places.
  const others = /,00(?!0)/.test(getPlaces(parts)) ? [parts, swapSeparators(parts)] : [parts];
  // The first reading that makes a valid English format wins. For a reader with a decimal point,
  // "0,00" fails as it stands, and its swapped form "0.00" is taken. If none fits, the reader's
  // own reading remains.
  return [own, ...others].find((each) => ENGLISH_PLACES.test(getPlaces(each))) ?? own;
}

/**
 * What a place shows when the number has no digit for it. "#" has no entry and so shows nothing.
 */
const FILLERS: Partial<Record<string, string>> = { 0: '0', '?': ' ' };

/** Fills the places from the last to the first, which takes all digits that are left. */
function writeWhole(parts: Part[], whole: string, separator = '') {
  // Digits are popped from the end while the parts are walked backwards, so 12345 in "000-00"
  // gives "123-45".
  const digits = [...whole];
  let [written, place, slots] = ['', 0, parts.filter(isDigit).length];

  function writeDigit(filler = '') {
    const digit = digits.pop() ?? filler;
    // The separator is written only once a further digit follows a group of three, so none stands
    // before a blank or an empty place.
    if (place > 0 && place % 3 === 0 && digit.trim()) written = separator + written;
    written = digit + written;
    place++;
  }
  // A whole part without places, as in ".00", still gets its digits.
  if (slots === 0) while (digits.length > 0) writeDigit();
  for (const part of parts.toReversed()) {
    if (!isDigit(part)) {
      written = part.text + written;
      continue;
    }
    writeDigit(FILLERS[part.text]);
    slots--;
    // After the leftmost place come the digits left over, before any text in front of it is added.
    // 1234567 in "#,##0" so keeps all its digits.
    while (slots === 0 && digits.length > 0) writeDigit();
  }
  return written;
}

function writeDecimals(parts: Part[], fraction: string) {
  let place = 0;
  const texts = parts.map((part) => {
    if (!isDigit(part)) return part.text;
    // "#" and "?" show a digit only while a digit other than 0 is still to come: 1.5 in "0.##" has
    // the fraction "50" and ends as "1.5".
    const isNeeded = part.text === '0' || /[1-9]/.test(fraction.slice(place));
    const digit = fraction[place++] ?? '0';
    return isNeeded ? digit : (FILLERS[part.text] ?? '');
  });
  return texts.join('');
}

/** Commas after the last digit count the number in thousands; those between digits set them off. */
const countsThousands = (part: Part, index: number, side: Part[]) => is(part, ',') && !side.slice(index).some(isDigit);
/**
 * Commas are removed before writing, because `writeWhole` sets the separators by counting digits.
 */
const withoutCommas = (side: Part[]) => side.filter((part) => !is(part, ','));

/**
 * Expects a size without sign and parts with English separators. An exponent format calls it twice
 * more, for the mantissa and for the exponent, neither of which has an exponent part.
 */
function writeNumber(parts: Part[], size: number): string {
  const exponentAt = parts.findIndex((part) => is(part, ...EXPONENTS));
  if (exponentAt >= 0) {
    const [mantissa, exponentParts] = [parts.slice(0, exponentAt), parts.slice(exponentAt + 1)];
    const [whole = '', fraction = ''] = getPlaces(mantissa).split('.');
    // With three places before the point, the exponent goes in steps of three.
    const step = Math.max(whole.length, 1);
    // With "##0.0e+0" the step is 3: 12345 has the exponent 4, which goes down to 3, and is
    // written as 12.3E+3.
    const getExponent = (number: number) => Math.floor(Number(number.toExponential().split('e')[1]) / step) * step;
    const toMantissa = (exponent: number) => toSignificant(size / 10 ** exponent);
    // Rounding can carry the mantissa into a further place. In "0.0e+0", 9.96 rounds to 10.0,
    // whose exponent 1 is added, so the result is 1.0E+1 and not 10.0E+0.
    const rounded = Number(toFixedText(toMantissa(getExponent(size)), Math.min(fraction.length, 100)));
    const exponent = getExponent(size) + getExponent(rounded);
    // "e+" shows the sign of either direction, "e-" just that of a negative exponent.
    const sign = exponent < 0 ? '-' : is(parts[exponentAt], 'e+') ? '+' : '';
    return `${writeNumber(mantissa, toMantissa(exponent))}E${sign}${writeNumber(exponentParts, Math.abs(exponent))}`;
  }

  const pointAt = parts.findIndex((part) => is(part, '.'));
  const wholeParts = pointAt < 0 ? parts : parts.slice(0, pointAt);
  const fractionParts = pointAt < 0 ? [] : parts.slice(pointAt + 1);
  const thousands = [wholeParts, fractionParts].flatMap((side) => side.filter(countsThousands)).length;
  const percents = parts.filter((part) => is(part, '%')).length;

  const decimals = Math.min(fractionParts.filter(isDigit).length, 100);
  // Each "%" multiplies by 100 and each counting comma divides by 1000: 0.256 in "0%" gives 26%,
  // and 1500 in "0.0," gives 1.5.
  const scaled = toSignificant(size * 100 ** percents) / 1000 ** thousands;
  if (!Number.isFinite(scaled)) fail('#NUM!');
  const [whole, fraction = ''] = toFixedText(scaled, decimals).split('.');
  // The comma in "#,##0" has a place after it and asks for groups. The one in "0," does not.
  const isGrouped = wholeParts.some((part, index) => is(part, ',') && !countsThousands(part, index, wholeParts));
  const { thousandsSeparator, decimalSeparator } = getReaderSymbols();
  // A whole of 0 is passed as no digits, so that "#.00" writes 0.5 as ".50" while a "0" fills
  // itself. A section without places writes its texts and no number.
  const written = writeWhole(
    withoutCommas(wholeParts),
    whole === '0' || !parts.some(isDigit) ? '' : whole,
    isGrouped ? thousandsSeparator : '',
  );
  return written + (pointAt < 0 ? '' : decimalSeparator + writeDecimals(withoutCommas(fractionParts), fraction));
}

/** Half a unit goes up, also where the binary fraction lies a little below it, as with 1.005. */
function toFixedText(size: number, decimals: number) {
  const scale = 10 ** decimals;
  // For 1.005 and 2 decimals, the scaled size is taken as 100.5, rounds to 101 and gives 1.01. If
  // scaling overflows, the size is so large that it has no decimals to round.
  const rounded = Number.isFinite(size * scale) ? Math.round(toSignificant(size * scale)) / scale : size;
  // From 1e21 on, the platform would write an exponent.
  return rounded < 1e21 ? rounded.toFixed(decimals) : BigInt(rounded).toString();
}

function writeDate(parts: Part[], dateNumber: number) {
  if (!isValidDateNumber(dateNumber)) fail('#NUM!', 'The date is out of range');
  const date = toUtcDate(dateNumber);
  // Counted over the whole number and not within one day, for symbols in brackets: 1.5 days are
  // 129600 seconds, which `[h]` shows as 36.
  const seconds = Math.round(dateNumber * SECONDS_PER_DAY);
  const hasHalves = parts.some((part) => is(part, 'am/pm', 'a/p'));
  const hour = date.getUTCHours();
  const [month, day] = [date.getUTCMonth(), date.getUTCDate()];
  const dateParts = parts.filter(isDatePart);

  /** "m" is a month, but beside hours or seconds a minute. */
  const isMinute = (part: Part) => {
    // Neighbours are sought among the date parts alone, so the ":" in "h:mm" does not come
    // between. Each part is an object of its own, which lets `indexOf` find the right "m" among
    // several.
    const at = dateParts.indexOf(part);
    return /^\[?h/.test(dateParts[at - 1]?.text ?? '') || /^s/.test(dateParts[at + 1]?.text ?? '');
  };
  // The brackets do not count for the width: `[hh]` pads to two places.
  const pad = (value: number, { text }: Part) => String(value).padStart(text.replace(/[[\]]/g, '').length, '0');
  const names = getDateNames(getReaderLocale());
  // In some languages a month's name has another form next to the number of a day. A weekday's
  // name does not call for it.
  const months = dateParts.some((part) => is(part, 'd', 'dd')) ? names.monthsBesideDay : names.months;
  // Three letters give the short name, five the first letter, and other lengths the full name.
  const byName = (long: string[], short: string[], index: number, { length }: string) =>
    length === 3 ? short[index] : length === 5 ? long[index][0] : long[index];

  // The order of the tests matters: bracketed totals come before single units, and a minute is
  // ruled out before "m" is taken for a month. On a 12-hour clock, hour 0 becomes 12 and 13
  // becomes 1.
  const texts = parts.map((part) => {
    const { text } = part;
    if (!isDatePart(part)) return text;
    if (text === 'am/pm') return hour < 12 ? 'AM' : 'PM';
    if (text === 'a/p') return hour < 12 ? 'A' : 'P';
    if (text.startsWith('[h')) return pad(Math.floor(seconds / 3600), part);
    if (text.startsWith('[m')) return pad(Math.floor(seconds / 60), part);
    if (text.startsWith('[s')) return pad(seconds, part);
    if (text.startsWith('y')) return String(date.getUTCFullYear()).slice(text.length > 2 ? 0 : -2);
    if (text.startsWith('h')) return pad(hasHalves ? hour % 12 || 12 : hour, part);
    if (text.startsWith('s')) return pad(date.getUTCSeconds(), part);
    if (text.startsWith('d'))
      return text.length > 2 ? byName(names.weekdays, names.shortWeekdays, date.getUTCDay(), text) : pad(day, part);
    if (text.length <= 2 && isMinute(part)) return pad(date.getUTCMinutes(), part);
    return text.length > 2 ? byName(months, names.shortMonths, month, text) : pad(month + 1, part);
  });
  return texts.join('');
}

/**
 * The slash of a fraction stands directly after a place, so other slashes remain plain text.
 */
const findSlash = (parts: Part[]) =>
  parts.findIndex((part, index) => is(part, '/') && index > 0 && isDigit(parts[index - 1]));

const MAX_DENOMINATOR = 999;

function findFraction(size: number, most: number) {
  let best = { numerator: 0, denominator: 1, distance: Number.POSITIVE_INFINITY };
  for (let denominator = 1; denominator <= most; denominator++) {
    const numerator = Math.round(size * denominator);
    const distance = Math.abs(size - numerator / denominator);
    // A larger denominator must be closer by more than the tolerance, so 0.5 stays 1/2 and does
    // not become 2/4.
    if (distance < best.distance - 1e-12) best = { numerator, denominator, distance };
  }
  return best;
}

/** "# ?/?" writes 4.34 as 4 1/3, and "0/8" in eighths. */
function writeFraction(parts: Part[], slashAt: number, size: number) {
  // The numerator is the unbroken run of places before the slash. In "# ?/?" it starts after the
  // space, and what precedes it is the whole part.
  const startAt = parts.findLastIndex((part, index) => index < slashAt && !isDigit(part)) + 1;
  const afterAt = parts.findIndex((part, index) => index > slashAt && !isDigit(part) && !/^\d$/.test(part.text));
  const endAt = afterAt < 0 ? parts.length : afterAt;
  const [wholeParts, numeratorParts] = [parts.slice(0, startAt), parts.slice(startAt, slashAt)];
  const denominatorParts = parts.slice(slashAt + 1, endAt);
  const places = denominatorParts.map(({ text }) => text).join('');

  const hasWhole = wholeParts.some(isDigit);
  // Without places for a whole number, the fraction holds everything: 2.5 in "?/?" gives 5/2.
  const rest = hasWhole ? size % 1 : size;
  const { numerator, denominator } = /[1-9]/.test(places)
    ? { numerator: Math.round(rest * Number(places)), denominator: Number(places) }
    : findFraction(rest, Math.min(10 ** places.length - 1, MAX_DENOMINATOR));
  // A rest can round to 0 or to a full unit. 4.99 in "# ?/?" finds 1/1, so the whole becomes 5 and
  // blanks of the same width replace the fraction.
  const isWhole = hasWhole && numerator % denominator === 0;
  const whole = hasWhole ? Math.trunc(size) + (isWhole ? numerator / denominator : 0) : 0;

  // The spaces that "?" keeps free stand on the outer side of either number.
  const below = String(denominator).padEnd(places.startsWith('?') ? places.length : 0);
  const fraction = `${writeWhole(numeratorParts, String(numerator))}/${below}`;
  // A whole of 0 is passed on as a digit only if no fraction is shown, so 0.5 in "# ?/?" has no 0
  // before it.
  return [
    whole > 0 ? writeNumber(toEnglishSeparators(wholeParts), whole) : writeWhole(wholeParts, isWhole ? '0' : ''),
    isWhole ? ' '.repeat(fraction.length) : fraction,
    ...parts.slice(endAt).map(({ text }) => text),
  ].join('');
}

const getTest = (section: Part[]) => section.find(({ test }) => test)?.test;

/** Sections without a condition of their own are for numbers above zero, below it, and for zero. */
function chooseSection(sections: Part[][], number: number) {
  const [positive, negative, zero] = sections;
  // An empty section is still an array and counts as given, so "0;;" writes nothing for -1 or 0. A
  // missing one falls back to the first.
  if (!sections.some(getTest)) return (number < 0 && negative) || (number === 0 && zero) || positive;
  return (
    sections.find((section) => getTest(section)?.(number)) ?? sections.find((section) => !getTest(section)) ?? positive
  );
}

export function writeNumberInFormat(number: number, format: string): string {
  const sections = readSections(format);
  const section = chooseSection(sections, number);
  if (section.some(isDatePart)) return writeDate(section, number);
  const size = Math.abs(number);
  const slashAt = findSlash(section);
  const written = slashAt < 0 ? writeNumber(toEnglishSeparators(section), size) : writeFraction(section, slashAt, size);
  // A section that is only for numbers below zero has a sign of its own.
  const hasOwnSign = section !== chooseSection(sections, size);
  // A number that rounds to nothing gets no minus: -0.001 in "0.00" is "0.00".
  return number < 0 && !hasOwnSign && /[1-9]/.test(written) ? `-${written}` : written;
}

export function writeTextInFormat(text: string, format: string): string {
  // Without a fourth section the text is returned unchanged.
  const section = readSections(format)[3];
  return section ? joinTexts(section.map((part) => (is(part, '@') ? text : part.text))) : text;
}
