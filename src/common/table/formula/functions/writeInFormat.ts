import { isValidDateNumber, toUtcDate } from '../../cellTypes/dateNumbers.ts';
import { toSignificant } from '../../cellTypes/tableInputNumberUtils.ts';
import { fail } from '../formulaValues.ts';
import { joinTexts } from '../operators.ts';

/** A piece of a format such as `#,##0.00 "kg"`. What stands in quotes or after a backslash means itself. */
type Part = { text: string; isLiteral?: boolean };

const PART = /"([^"]*)"?|\\(.)|_.|\*.|\[([^\]]*)\]|am\/pm|a\/p|y+|m+|d+|h+|s+|e[+-]|./gis;
const DATE_PART = /^(\[(h+|m+|s+)\]|am\/pm|a\/p|y+|m+|d+|h+|s+)$/;
const EXPONENTS = ['e+', 'e-'];
const CURRENCY = /^\$([^-]*)/;

const MONTHS = 'January February March April May June July August September October November December'.split(' ');
const WEEKDAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');
const SECONDS_PER_DAY = 86_400;

function readPart([text, quoted, escaped, bracketed]: RegExpMatchArray): Part | [] {
  if (quoted !== undefined || escaped !== undefined) return { text: quoted ?? escaped, isLiteral: true };
  // The width of a character, a filling, and in brackets a colour are matters of a cell's look.
  if (text.length > 1 && text.startsWith('_')) return { text: ' ', isLiteral: true };
  if (text.length > 1 && text.startsWith('*')) return [];
  const symbols = text.toLowerCase();
  if (DATE_PART.test(symbols) || EXPONENTS.includes(symbols)) return { text: symbols };
  if (bracketed === undefined) return { text };
  const currency = CURRENCY.exec(bracketed)?.[1];
  return currency ? { text: currency, isLiteral: true } : [];
}

const MAX_FORMAT_LENGTH = 255;

/** A format has sections for numbers above zero, below it, for zero, and for texts. */
function readSections(format: string): Part[][] {
  if (format.length > MAX_FORMAT_LENGTH) fail('#VALUE!', 'The format is too long');
  const sections: Part[][] = [[]];
  for (const part of [...format.matchAll(PART)].flatMap(readPart)) {
    if (part.text === ';' && !part.isLiteral) sections.push([]);
    else sections[sections.length - 1].push(part);
  }
  return sections;
}

const is = (part: Part | undefined, ...symbols: string[]) => !!part && !part.isLiteral && symbols.includes(part.text);
const isDigit = (part: Part) => is(part, '0', '#', '?');
const isDatePart = (part: Part) => !part.isLiteral && DATE_PART.test(part.text);

const FILLERS: Partial<Record<string, string>> = { 0: '0', '?': ' ' };

/** Fills the places from the last to the first, which takes all digits that are left. */
function writeWhole(parts: Part[], whole: string, isGrouped: boolean) {
  const digits = [...whole];
  let [written, place, slots] = ['', 0, parts.filter(isDigit).length];

  function writeDigit(filler = '') {
    const digit = digits.pop() ?? filler;
    if (isGrouped && place > 0 && place % 3 === 0 && digit.trim()) written = `,${written}`;
    written = digit + written;
    place++;
  }
  if (slots === 0) while (digits.length > 0) writeDigit();
  for (const part of parts.toReversed()) {
    if (!isDigit(part)) {
      written = part.text + written;
      continue;
    }
    writeDigit(FILLERS[part.text]);
    slots--;
    while (slots === 0 && digits.length > 0) writeDigit();
  }
  return written;
}

function writeFraction(parts: Part[], fraction: string) {
  let place = 0;
  const texts = parts.map((part) => {
    if (!isDigit(part)) return part.text;
    const isNeeded = part.text === '0' || /[1-9]/.test(fraction.slice(place));
    const digit = fraction[place++] ?? '0';
    return isNeeded ? digit : (FILLERS[part.text] ?? '');
  });
  return texts.join('');
}

/** Commas after the last digit count the number in thousands; those between digits set them off. */
const countsThousands = (part: Part, index: number, side: Part[]) => is(part, ',') && !side.slice(index).some(isDigit);
const withoutCommas = (side: Part[]) => side.filter((part) => !is(part, ','));

function writeNumber(parts: Part[], size: number): string {
  const exponentAt = parts.findIndex((part) => is(part, ...EXPONENTS));
  if (exponentAt >= 0) {
    const [mantissa, exponentParts] = [parts.slice(0, exponentAt), parts.slice(exponentAt + 1)];
    const decimals = mantissa.slice(mantissa.findIndex((part) => is(part, '.'))).filter(isDigit).length;
    const exponent = Number(size.toExponential(Math.min(decimals, 100)).split('e')[1]);
    const sign = exponent < 0 ? '-' : is(parts[exponentAt], 'e+') ? '+' : '';
    const shown = writeNumber(mantissa, toSignificant(size / 10 ** exponent));
    return `${shown}E${sign}${writeNumber(exponentParts, Math.abs(exponent))}`;
  }

  const pointAt = parts.findIndex((part) => is(part, '.'));
  const wholeParts = pointAt < 0 ? parts : parts.slice(0, pointAt);
  const fractionParts = pointAt < 0 ? [] : parts.slice(pointAt + 1);
  const thousands = [wholeParts, fractionParts].flatMap((side) => side.filter(countsThousands)).length;
  const percents = parts.filter((part) => is(part, '%')).length;

  const decimals = Math.min(fractionParts.filter(isDigit).length, 100);
  const scaled = toSignificant(size * 100 ** percents) / 1000 ** thousands;
  if (!Number.isFinite(scaled)) fail('#NUM!');
  const [whole, fraction = ''] = toFixedText(scaled, decimals).split('.');
  const isGrouped = wholeParts.some((part, index) => is(part, ',') && !countsThousands(part, index, wholeParts));
  const written = writeWhole(withoutCommas(wholeParts), whole === '0' || !parts.some(isDigit) ? '' : whole, isGrouped);
  return written + (pointAt < 0 ? '' : `.${writeFraction(withoutCommas(fractionParts), fraction)}`);
}

/** Half a unit goes up, also where the binary fraction lies a little below it, as with 1.005. */
function toFixedText(size: number, decimals: number) {
  const scale = 10 ** decimals;
  const rounded = Number.isFinite(size * scale) ? Math.round(toSignificant(size * scale)) / scale : size;
  // From 1e21 on, the platform would write an exponent.
  return rounded < 1e21 ? rounded.toFixed(decimals) : BigInt(rounded).toString();
}

function writeDate(parts: Part[], dateNumber: number) {
  if (!isValidDateNumber(dateNumber)) fail('#NUM!', 'The date is out of range');
  const date = toUtcDate(dateNumber);
  const seconds = Math.round(dateNumber * SECONDS_PER_DAY);
  const hasHalves = parts.some((part) => is(part, 'am/pm', 'a/p'));
  const hour = date.getUTCHours();
  const [month, day] = [date.getUTCMonth(), date.getUTCDate()];
  const dateParts = parts.filter(isDatePart);

  /** "m" is a month, but beside hours or seconds a minute. */
  const isMinute = (part: Part) => {
    const at = dateParts.indexOf(part);
    return /^\[?h/.test(dateParts[at - 1]?.text ?? '') || /^s/.test(dateParts[at + 1]?.text ?? '');
  };
  const pad = (value: number, { text }: Part) => String(value).padStart(text.replace(/[[\]]/g, '').length, '0');
  const byName = (names: string[], index: number, { length }: string) =>
    length === 3 ? names[index].slice(0, 3) : length === 5 ? names[index][0] : names[index];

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
    if (text.startsWith('d')) return text.length > 2 ? byName(WEEKDAYS, date.getUTCDay(), text) : pad(day, part);
    if (text.length <= 2 && isMinute(part)) return pad(date.getUTCMinutes(), part);
    return text.length > 2 ? byName(MONTHS, month, text) : pad(month + 1, part);
  });
  return texts.join('');
}

const isFraction = (parts: Part[]) =>
  parts.some((part, index) => is(part, '/') && index > 0 && isDigit(parts[index - 1]));

export function writeNumberInFormat(number: number, format: string): string {
  const [positive, negative, zero] = readSections(format);
  const hasOwnSign = number < 0 && !!negative;
  const parts = (hasOwnSign ? negative : number === 0 && zero) || positive;
  if (parts.some(isDatePart)) return writeDate(parts, number);
  if (isFraction(parts)) fail('#VALUE!', 'Fractions cannot be written');
  const written = writeNumber(parts, Math.abs(number));
  return number < 0 && !hasOwnSign && /[1-9]/.test(written) ? `-${written}` : written;
}

export function writeTextInFormat(text: string, format: string): string {
  const section = readSections(format)[3];
  return section ? joinTexts(section.map((part) => (is(part, '@') ? text : part.text))) : text;
}
