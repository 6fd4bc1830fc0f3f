/*
 * Decides which cells meet a criterion, for filtering ranges and for lookups by equality.
 * filterCells takes ranges and criteria in pairs, has toTest turn each criterion into a test, and
 * keeps the cells at whose index the tests succeed. Equality goes through isSameValue, where text
 * may hold wildcards, and isComparable keeps values of different rank from being compared.
 */
import { chunk } from 'es-toolkit';
import { typeAsNumber } from '../../cellTypes/tableInputGeneralUtils.ts';
import {
  fail,
  getRank,
  isError,
  readDate,
  type Scalar,
  toBoolean,
  toCharacters,
  toEnglishNumber,
  unlessError,
  type Value,
} from '../formulaValues.ts';
import { BINARY_OPERATIONS } from '../operators.ts';
import { spendOnText } from '../readingBudget.ts';
import { getCells } from './formulaFunction.ts';

/**
 * The first match wins, so the longer operators come first: with "<" ahead, "<=5" would be read as
 * "<" and the operand "=5".
 */
const COMPARISONS = ['<>', '<=', '>=', '<', '>', '='] as const;

/** "*" is any text and "?" any character. No regular expression: one made from "*a*a*a*b" could run for ever. */
function matchesWildcards(given: string, wanted: string) {
  spendOnText(wanted.length);
  if (!/[*?]/.test(wanted)) return given === wanted;
  const [text, pattern] = [toCharacters(given), toCharacters(wanted)];
  // A retryPatternAt of -1 means no "*" yet. For "aab" and "*ab", the second "a" fails against
  // "b", so the "*" takes in one more character and matching resumes at index 1 with "ab".
  let [at, patternAt, retryAt, retryPatternAt] = [0, 0, 0, -1];
  while (at < text.length) {
    if (pattern[patternAt] === '*') [retryAt, retryPatternAt] = [at, ++patternAt];
    else if (pattern[patternAt] === '?' || pattern[patternAt] === text[at]) [at, patternAt] = [at + 1, patternAt + 1];
    else if (retryPatternAt >= 0) {
      spendOnText(patternAt - retryPatternAt);
      [at, patternAt] = [++retryAt, retryPatternAt];
    } else return false;
  }
  // The text is used up, so what remains of the pattern may only be "*": "ab" matches "ab*", but
  // not "ab?".
  return pattern.slice(patternAt).every((character) => character === '*');
}

export function isSameValue(cell: Scalar, wanted: Scalar) {
  if (typeof wanted === 'string' && (typeof cell === 'string' || (cell === null && wanted === ''))) {
    return matchesWildcards((cell ?? '').toLowerCase(), wanted.toLowerCase());
  }
  // An empty cell gets past this line for no value, so it equals nothing but the empty text
  // handled above.
  return isComparable(cell, wanted) && BINARY_OPERATIONS['='](cell, wanted) === true;
}

export const isComparable = (cell: Scalar, wanted: Scalar) =>
  cell !== null && wanted !== null && !isError(cell) && getRank(cell) === getRank(wanted);

const readOperand = (text: string) =>
  /^(true|false)$/i.test(text)
    ? toBoolean(text)
    : (typeAsNumber(toEnglishNumber(text).trim())?.amount ?? readDate(text) ?? text);

/** A criterion is a value, or a text such as ">5" or "<>done". */
function toTest(criterion: Value): (cell: Scalar) => boolean {
  const given = unlessError(criterion);
  if (typeof given !== 'string') return (cell) => isSameValue(cell, given);

  const operator = COMPARISONS.find((each) => given.startsWith(each));
  // Without an operator, slice(undefined) keeps the whole text, so "5" and "=5" both look for the
  // number 5.
  const wanted = readOperand(given.slice(operator?.length));
  if (!operator || operator === '=') return (cell) => isSameValue(cell, wanted);
  // As a plain negation, "<>5" also holds for empty cells, errors and text, whereas ">5" below is
  // false for them.
  if (operator === '<>') return (cell) => !isSameValue(cell, wanted);
  return (cell) => isComparable(cell, wanted) && BINARY_OPERATIONS[operator](cell, wanted) === true;
}

/** The cells of a range at whose places all conditions hold. The conditions are ranges and criteria in turn. */
export function filterCells(range: Value, conditions: Value[]): Scalar[] {
  const cells = getCells(range);
  const tests = chunk(conditions, 2).map(([testedRange, criterion]) => {
    const tested = getCells(testedRange);
    // An odd number of conditions leaves the last pair without its criterion.
    if (criterion === undefined) fail('#N/A', 'Every range needs a criterion');
    if (tested.length !== cells.length) fail('#VALUE!', 'The ranges differ in size');
    return tested.map(toTest(criterion));
  });
  return cells.filter((_cell, index) => tests.every((results) => results[index]));
}
