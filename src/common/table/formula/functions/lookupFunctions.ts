/*
 * Finds values by key or by position. The searches go through findIndex, which counts from 0 and
 * gives -1 for no match; found turns that into #N/A, and getAt takes positions from 1. ROW and
 * COLUMN answer from the place of a cell instead of its content.
 */
import { unzip } from 'es-toolkit';
import {
  compare,
  fail,
  type Matrix,
  type Scalar,
  toBoolean,
  toInteger,
  toMatrix,
  unlessError,
  type Value,
} from '../formulaValues.ts';
import { isComparable, isSameValue } from './criteria.ts';
import { define, type FormulaFunctions, getCells, ofPlace } from './formulaFunction.ts';

/** For order 0 the first equal cell; in cells that ascend (1) or descend (-1), the last that is not past the value. */
function findIndex(cells: Scalar[], value: Value, order: number) {
  const wanted = unlessError(value);
  // Multiplying by the order flips the comparison for descending cells. For 25 in 10, 20, 30 with
  // order 1, the last cell not past it is 20, at index 1. Cells of another rank are skipped.
  return order === 0
    ? cells.findIndex((cell) => isSameValue(cell, wanted))
    : cells.findLastIndex((cell) => isComparable(cell, wanted) && compare(cell, wanted) * order <= 0);
}

const found = (index: number) => (index < 0 ? fail('#N/A') : index);

function getAt<Item>(items: Item[], position: Value) {
  // An empty cell is null and still a valid answer; undefined means the position lies outside.
  const item: Item | undefined = items[toInteger(position) - 1];
  return item === undefined ? fail('#REF!', 'The position is outside the range') : item;
}

const lookingUp = (parameters: string, getLines: (matrix: Matrix) => Matrix) =>
  define(parameters, (value, range, position, isSorted = true) => {
    const lines = getLines(toMatrix(range));
    const keys = lines.map(([key]) => key);
    // Sorted becomes order 1 and unsorted order 0, so leaving out the last argument searches for
    // the nearest key, not an equal one.
    return getAt(lines[found(findIndex(keys, value, Number(toBoolean(isSorted))))], position);
  });

export const LOOKUP_FUNCTIONS: FormulaFunctions = {
  VLOOKUP: lookingUp('value, range, column, [is sorted]', (rows) => rows),
  HLOOKUP: lookingUp('value, range, row, [is sorted]', (rows) => unzip(rows)),
  XLOOKUP: define('value, keys, results, [fallback]', (value, keys, results, fallback) => {
    const index = findIndex(getCells(keys), value, 0);
    // The 1 is added because getAt counts from 1. Results shorter than the keys can therefore end
    // in #REF!.
    return index < 0 && fallback !== undefined ? fallback : getAt(getCells(results), found(index) + 1);
  }),
  MATCH: define(
    'value, range, [order]',
    (value, range, order = 1) => found(findIndex(getCells(range), value, toInteger(order))) + 1,
  ),
  INDEX: define('range, row, [column]', (range, row, column) => {
    const rows = toMatrix(range);
    // In a single row, one position alone counts columns: INDEX(A1:C1,2) is B1.
    return rows.length === 1 && column === undefined ? getAt(rows[0], row) : getAt(getAt(rows, row), column ?? 1);
  }),
  ROW: ofPlace(({ row }) => row + 1),
  COLUMN: ofPlace(({ col }) => col + 1),
  ROWS: define('range', (range) => toMatrix(range).length),
  COLUMNS: define('range', (range) => toMatrix(range)[0].length),
};
