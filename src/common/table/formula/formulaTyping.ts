// What the cell editor asks about a formula that is being typed. `caret` is an offset into it.
import { getLocalNumberFormattingSymbols } from '../../utils/localLanguageUtils.ts';
import { readDateTime } from '../cellTypes/tableInputDateUtils.ts';
import { isFormula } from '../tableCellDataPropertyUtils.ts';
import { getStartCell } from '../tableCellSelectionUtils.ts';
import type { CellCoords } from '../tableTypes.ts';
import { getReferenceRange, parseReference } from './cellNames.ts';
import { formulaFunctionNames } from './formulaFunctions.ts';
import { DATE_FUNCTIONS } from './functions/dateFunctions.ts';
import { type Token, tokenize } from './tokenize.ts';

const OPERATOR_END = /[=(,?*/^%&\-+<>;]$/;

/** The functions that most people look for stand at the head. */
export const suggestedNames = [...new Set(['SUM', 'AVERAGE', 'COUNT', 'MIN', 'MAX', 'IF', ...formulaFunctionNames])];

const getTokensBefore = (text: string, caret: number) =>
  isFormula(text) ? tokenize(text).filter(({ start }) => start < caret) : [];

type ReferenceSlot = {
  start: number;
  anchor?: CellCoords;
  /** A colon waits for the other corner of the range that begins at the anchor. */
  isRangeBegun?: true;
};

/** A picked reference is written from `start` to the caret. One that stands there is replaced, and gives the anchor. */
export function getReferenceSlot(text: string, caret: number): ReferenceSlot | undefined {
  const tokens = getTokensBefore(text, caret);
  const last = tokens.at(-1);
  if (last?.kind === 'reference' && last.end === caret) {
    return { start: last.start, anchor: getStartCell(getReferenceRange(parseReference(last.text))) };
  }
  const [previous, beforeIt] = tokens.filter(({ kind }) => kind !== 'space').reverse();
  if (previous?.text === ':' && beforeIt?.kind === 'reference') {
    const anchor = getStartCell(getReferenceRange(parseReference(beforeIt.text)));
    return { start: beforeIt.start, anchor, isRangeBegun: true };
  }
  return previous?.kind === 'symbol' && OPERATOR_END.test(previous.text) ? { start: caret } : undefined;
}

/** The functions whose names begin with the word that ends at the caret, and where that word starts. */
export function getFunctionSuggestions(text: string, caret: number) {
  const last = getTokensBefore(text, caret).at(-1);
  const word = last?.kind === 'name' && last.end === caret && text[caret] !== '(' ? last.text.toUpperCase() : '';
  if (!word || word === 'TRUE' || word === 'FALSE') return undefined;
  return { start: caret - word.length, names: suggestedNames.filter((name) => name.startsWith(word)) };
}

/**
 * The Arabic sign for decimals is stored as a full stop. So is, where decimals have a comma, a comma between two numbers.
 * In a call it parts arguments, unless semicolons do.
 */
function writeDecimalPoints(formula: string, locale: string) {
  const isCommaDecimal = getLocalNumberFormattingSymbols(locale).decimalSeparator === ',';
  const tokens = tokenize(formula);
  const hasSemicolon = tokens.some(({ text }) => text === ';');
  let written = '';
  let previous: Token | undefined;
  const brackets: ('call' | 'group')[] = [];
  for (const [index, token] of tokens.entries()) {
    if (token.text === '(') brackets.push(previous?.kind === 'name' ? 'call' : 'group');
    if (token.text === ')') brackets.pop();
    const isBetweenNumbers = tokens[index - 1]?.kind === 'number' && tokens[index + 1]?.kind === 'number';
    const isComma = token.text === ',' && isCommaDecimal && (hasSemicolon || !brackets.includes('call'));
    written += isBetweenNumbers && (isComma || token.text === '٫') ? '.' : token.text;
    if (token.kind !== 'space') previous = token;
  }
  return written;
}

const CONDITION_FUNCTION = /^(AVERAGE|COUNT|MAX|MIN|SUM)IFS?$/;

/** A quoted date in numbers, or a condition with one, as all readers understand it. Any other text stays. */
function writeDate(quoted: string, locale: string) {
  const [, comparison, text = ''] = /^"([<>=]*)(.*)"$/s.exec(quoted) ?? [];
  const date = readDateTime(text, locale);
  return date?.options.dateFormat === 'NUMERIC' ? `"${comparison}${date.numericDateTimeString}"` : quoted;
}

/** Rewrites the dates where a formula reads them as such: in date functions and conditions, and beside plus and minus. */
function writeDates(formula: string, locale: string) {
  const tokens = tokenize(formula);
  const words = tokens.filter(({ kind }) => kind !== 'space');
  const calls: string[] = [];
  const dates = new Map<Token, string>();
  for (const [index, token] of words.entries()) {
    const [previous, next] = [words[index - 1], words[index + 1]];
    const call = calls.at(-1) ?? '';
    // Brackets that only group belong to the call around them.
    if (token.text === '(') calls.push(previous?.kind === 'name' ? previous.text.toUpperCase() : call);
    if (token.text === ')') calls.pop();
    const isRead =
      call in DATE_FUNCTIONS ||
      CONDITION_FUNCTION.test(call) ||
      [previous, next].some((side) => /^[+-]$/.test(side?.text ?? ''));
    if (token.kind === 'text' && isRead) dates.set(token, writeDate(token.text, locale));
  }
  return tokens.map((token) => dates.get(token) ?? token.text).join('');
}

/** Adds the closing brackets that are missing at the end. */
function closeBrackets(formula: string) {
  const tokens = tokenize(formula);
  const count = (bracket: string) => tokens.filter(({ text }) => text === bracket).length;
  return formula + ')'.repeat(Math.max(0, count('(') - count(')')));
}

/** A typed or pasted formula as it is stored, which is the same for everybody. */
export const toStoredFormula = (formula: string, locale: string) =>
  closeBrackets(writeDates(writeDecimalPoints(formula.trim(), locale), locale));
