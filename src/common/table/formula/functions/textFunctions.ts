import { checkTextLength, fail, toBoolean, toInteger, toNumber, toText, type Value } from '../formulaValues.ts';
import { joinTexts } from '../operators.ts';
import { define, type FormulaFunctions, getCells } from './formulaFunction.ts';

function toCount(value: Value, least = 0) {
  const count = toInteger(value);
  return count < least ? fail('#VALUE!', `A number is less than ${least}`) : count;
}

const toOffset = (position: Value) => toCount(position, 1) - 1;
const toCharacters = (value: Value) => [...toText(value)];

const ofText = (convert: (text: string) => Value) => define('text', (text) => convert(toText(text)));

const finding = (prepare: (text: string) => string) =>
  define('wanted, text, [start]', (wanted, text, start = 1) => {
    const index = prepare(toText(text)).indexOf(prepare(toText(wanted)), toOffset(start));
    return index < 0 ? fail('#VALUE!', 'The text was not found') : index + 1;
  });

function substitute(text: Value, old: Value, added: Value, occurrence?: Value) {
  const parts = toText(old) ? toText(text).split(toText(old)) : [toText(text)];
  if (occurrence === undefined) return joinTexts(parts, toText(added));
  const place = toCount(occurrence, 1);
  const sides = [parts.slice(0, place), parts.slice(place)].filter((side) => side.length > 0);
  return joinTexts(
    sides.map((side) => side.join(toText(old))),
    toText(added),
  );
}

export const TEXT_FUNCTIONS: FormulaFunctions = {
  CONCATENATE: define('text, …', (...texts) => joinTexts(getCells(...texts).map(toText))),
  TEXTJOIN: define('separator, skip empty, text, …', (separator, skipsEmpty, ...values) => {
    const texts = getCells(...values).map(toText);
    return joinTexts(toBoolean(skipsEmpty) ? texts.filter(Boolean) : texts, toText(separator));
  }),
  LEN: ofText((text) => [...text].length),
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
    checkTextLength(Math.max(1, toText(text).length) * toCount(count));
    return toText(text).repeat(toCount(count));
  }),
  FIND: finding((text) => text),
  SEARCH: finding((text) => text.toLowerCase()),
  EXACT: define('text, text', (a, b) => toText(a) === toText(b)),
  VALUE: define('text', toNumber),
};
