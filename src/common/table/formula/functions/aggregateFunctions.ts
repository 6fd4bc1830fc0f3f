import { maxBy, sum, sumBy } from 'es-toolkit';
import { toSignificant } from '../../cellTypes/tableInputNumberUtils.ts';
import {
  fail,
  getUnit,
  isNumeric,
  isTimeUnit,
  toBoolean,
  toInteger,
  toNumber,
  unlessError,
  type Value,
  withUnit,
} from '../formulaValues.ts';
import { divide } from '../operators.ts';
import { filterCells } from './criteria.ts';
import { define, type FormulaFunctions, getCells, getNumbers, getNumerics } from './formulaFunction.ts';

type Reducer = (numbers: number[]) => number;

const VALUES = 'value, …';

const ascending = (numbers: number[]) => Array.from(Float64Array.from(numbers).sort());
const product: Reducer = (numbers) => numbers.reduce((result, number) => result * number, 1);
const average: Reducer = (numbers) => divide(sum(numbers), numbers.length);
const min: Reducer = (numbers) => ascending(numbers).at(0) ?? 0;
const max: Reducer = (numbers) => ascending(numbers).at(-1) ?? 0;

function percentile(numbers: number[], share: number) {
  const sorted = ascending(numbers);
  const place = (sorted.length - 1) * share;
  const [below, above] = [sorted[Math.floor(place)], sorted[Math.ceil(place)]];
  return below + (above - below) * (place % 1);
}

function variance(numbers: number[], isSample: boolean) {
  const mean = average(numbers);
  const squares = sumBy(numbers, (number) => (number - mean) ** 2);
  return divide(squares, numbers.length - Number(isSample));
}

/** The result has the unit of the first number: amounts add up to an amount. Only times add up to a duration. */
function reduce(reducer: Reducer, args: Value[]) {
  const numerics = getNumerics(args);
  const unit = getUnit(numerics[0]);
  return withUnit(reducer(numerics.map(toNumber)), reducer === sum && isTimeUnit(unit) ? { kind: 'duration' } : unit);
}

const ofNumbers = (reducer: Reducer) => define(VALUES, (...args) => reduce(reducer, args));

/** Texts count as 0 and truth values as 0 or 1. */
const ofAllValues = (reducer: Reducer) =>
  define(VALUES, (...args) => {
    const filled = getCells(...args).filter((cell) => cell !== null);
    return reduce(
      reducer,
      filled.map((cell) => (typeof cell === 'string' ? 0 : cell)),
    );
  });

const ofOneCondition = (reducer: Reducer) =>
  define('range, criterion, [values]', (range, criterion, values = range) =>
    reduce(reducer, [[filterCells(values, [range, criterion])]]),
  );

const ofConditions = (reducer: Reducer) =>
  define('values, range, criterion, …', (values, ...conditions) =>
    reduce(reducer, [[filterCells(values, conditions)]]),
  );

/** The cells that stand at the same place of each range, where all of them hold numbers. */
function getPlaces(ranges: Value[], sizeError: '#N/A' | '#VALUE!' = '#N/A') {
  const lists = ranges.map((range) => getCells(range).map(unlessError));
  if (lists.some(({ length }) => length !== lists[0].length)) fail(sizeError, 'The ranges differ in size');
  return lists[0].map((_cell, index) => lists.map((list) => list[index])).filter((cells) => cells.every(isNumeric));
}

/** Adds up what the term makes of the numbers that stand at the same place of each range. */
function sumPlaces(term: Reducer, ranges: Value[], sizeError?: '#VALUE!') {
  const places = getPlaces(ranges, sizeError);
  const units = places[0]?.map(getUnit);
  return withUnit(
    sumBy(places, (cells) => term(cells.map(toNumber))),
    units?.find((unit) => unit?.kind === 'currency'),
  );
}

const ofPairs = (term: (x: number, y: number) => number) =>
  define('x range, y range', (...ranges) => sumPlaces(([x, y]) => term(x, y), ranges));

function correlate(...ranges: Value[]) {
  const pairs = getPlaces(ranges).map((cells) => cells.map(toNumber));
  const [meanX, meanY] = [0, 1].map((index) => average(pairs.map((pair) => pair[index])));
  const deviations = pairs.map(([x, y]) => [x - meanX, y - meanY]);
  const spread = Math.sqrt(sumBy(deviations, ([x]) => x ** 2) * sumBy(deviations, ([, y]) => y ** 2));
  return divide(
    sumBy(deviations, ([x, y]) => x * y),
    spread,
  );
}

/** The most frequent number; of several, the smallest. */
function mode(numbers: number[]) {
  const counts = new Map<number, number>();
  for (const number of ascending(numbers).map(toSignificant)) counts.set(number, (counts.get(number) ?? 0) + 1);
  const [most, count] = maxBy([...counts], ([, each]) => each) ?? [0, 0];
  return count > 1 ? most : fail('#N/A', 'No number occurs twice');
}

const geometricMean: Reducer = (numbers) =>
  numbers.length > 0 && numbers.every((number) => number > 0)
    ? Math.exp(average(numbers.map(Math.log)))
    : fail('#NUM!', 'All numbers must be above 0');

function quartile(range: Value, quarter: Value) {
  const share = toInteger(quarter) / 4;
  if (share < 0 || share > 1) fail('#NUM!', 'The quarter must lie between 0 and 4');
  return reduce((numbers) => percentile(numbers, share), [range]);
}

function getRankAmong(value: Value, range: Value, isAscending: Value = false) {
  const number = toSignificant(toNumber(value));
  const numbers = getNumbers(range).map(toSignificant);
  if (!numbers.includes(number)) fail('#N/A', 'The number is not in the range');
  return 1 + numbers.filter((other) => (toBoolean(isAscending) ? other < number : other > number)).length;
}

const nth = (getIndex: (rank: number) => number) =>
  define('range, rank', (range, rank) => {
    const place = toInteger(rank);
    return reduce(
      (numbers) => (place > 0 ? ascending(numbers).at(getIndex(place)) : undefined) ?? fail('#NUM!'),
      [range],
    );
  });

const count = (counts: (cell: Value) => boolean) =>
  define(VALUES, (...args) => getCells(...args).filter(counts).length);

export const AGGREGATE_FUNCTIONS: FormulaFunctions = {
  SUM: ofNumbers(sum),
  SUMIF: ofOneCondition(sum),
  SUMIFS: ofConditions(sum),
  SUMSQ: ofNumbers((numbers) => sumBy(numbers, (number) => number ** 2)),
  SUMX2MY2: ofPairs((x, y) => x ** 2 - y ** 2),
  SUMX2PY2: ofPairs((x, y) => x ** 2 + y ** 2),
  SUMXMY2: ofPairs((x, y) => (x - y) ** 2),
  SUMPRODUCT: define('range, …', (...ranges) => sumPlaces(product, ranges, '#VALUE!')),
  PRODUCT: define(VALUES, (...args) => product(getNumbers(...args))),
  MIN: ofNumbers(min),
  MINA: ofAllValues(min),
  MINIFS: ofConditions(min),
  MAX: ofNumbers(max),
  MAXA: ofAllValues(max),
  MAXIFS: ofConditions(max),
  AVERAGE: ofNumbers(average),
  AVERAGEA: ofAllValues(average),
  AVERAGEIF: ofOneCondition(average),
  AVERAGEIFS: ofConditions(average),
  MEDIAN: ofNumbers((numbers) => percentile(numbers, 0.5)),
  PERCENTILE: define('range, share', (range, share) =>
    reduce((numbers) => percentile(numbers, toNumber(share)), [range]),
  ),
  QUARTILE: define('range, quarter', quartile),
  MODE: ofNumbers(mode),
  GEOMEAN: ofNumbers(geometricMean),
  CORREL: define('x range, y range', correlate),
  RANK: define('number, range, [ascending]', getRankAmong),
  SMALL: nth((rank) => rank - 1),
  LARGE: nth((rank) => -rank),
  VAR: define(VALUES, (...args) => variance(getNumbers(...args), true)),
  VARP: define(VALUES, (...args) => variance(getNumbers(...args), false)),
  STDEV: define(VALUES, (...args) => Math.sqrt(variance(getNumbers(...args), true))),
  STDEVP: define(VALUES, (...args) => Math.sqrt(variance(getNumbers(...args), false))),
  COUNT: count(isNumeric),
  COUNTA: count((cell) => cell !== null),
  COUNTBLANK: count((cell) => cell === null || cell === ''),
  COUNTIF: define('range, criterion', (range, criterion) => filterCells(range, [range, criterion]).length),
  COUNTIFS: define('range, criterion, …', (...conditions) => filterCells(conditions[0], conditions).length),
};
