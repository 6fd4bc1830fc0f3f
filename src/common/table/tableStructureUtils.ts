import { isEqual, range, sum, union, unzip } from 'es-toolkit';
import { createNodeKey } from '../documentEditor/nodeKeys.ts';
import { shallowEqual } from '../utils/equality.ts';
import { followReferences, getRearrangement, type Rearrangement } from './formula/formulaReferences.ts';
import { getTableSize } from './tableCellDataPropertyUtils.ts';
import { getSpanIndexes, isInSpan, type Span } from './tableCellSelectionUtils.ts';
import { TABLE_DEFAULT_COLUMN_WIDTH, TABLE_MAX_COLUMN_COUNT, TABLE_MAX_ROW_COUNT } from './tableConstants.ts';
import { getLineIds } from './tableLineIds.ts';
import type { CellCoords, TableAxis, TableCell, TableContent, TableData } from './tableTypes.ts';

// A line is a row or a column.

export const TABLE_MAX_SIZE: CellCoords = { row: TABLE_MAX_ROW_COUNT, col: TABLE_MAX_COLUMN_COUNT };

/** The data as a list of lines. The function is its own inverse. */
const toLines = <Cell>(data: Cell[][], axis: TableAxis): Cell[][] => (axis === 'row' ? data : unzip(data));

/** The last column gives or takes what it needs for the table to end on a grid line. */
export function snapWidths(widths: number[], col = widths.length - 1) {
  const total = sum(widths);
  return widths.with(col, Number((widths[col] + Math.round(total) - total).toFixed(2)));
}

/** A percentage is none: a plain 5 that is typed into such a cell would be 500%. */
const holdsAmount = (cell?: TableCell) => cell?.type?.name === 'CURRENCY' || cell?.type?.name === 'NUMBER';

type Neighbours = Record<'before' | 'after', (TableCell | undefined)[]>;

/** What a new cell takes over: a look or format that runs on, beside or across it. Neighbours come nearest first. */
function getInheritedCellFormatting({ before: [b1, b2], after: [a1, a2] }: Neighbours): Partial<TableCell> {
  const only = !b2 && !a2 && !(b1 && a1) && (b1 ?? a1);
  const pairs = only
    ? [[only, only]]
    : [
        [b1, b2],
        [b1, a1],
        [a1, a2],
      ];
  const shared = <Key extends 'background' | 'textAlignment'>(key: Key) =>
    pairs.find(([near, far]) => near?.[key] && near[key] === far?.[key])?.[0]?.[key];

  const [background, textAlignment] = [shared('background'), only ? undefined : shared('textAlignment')];
  const type = pairs.find(([near, far]) => holdsAmount(near) && isEqual(near?.type, far?.type))?.[0]?.type;
  const textStyle = pairs
    .map(([near, far]) => near?.textStyle?.filter((style) => far?.textStyle?.includes(style)) ?? [])
    .reduce((a, b) => union(a, b));
  return {
    ...(type && { type }),
    ...(background && { background }),
    ...(textAlignment && { textAlignment }),
    ...(textStyle.length > 0 && { textStyle }),
  };
}

const createLineAt = (lines: TableData, at: number): TableCell[] =>
  lines[0].map((_cell, place) => {
    const getCells = (...indexes: number[]) => indexes.map((index) => lines[index]?.[place]);
    return {
      value: null,
      ...getInheritedCellFormatting({ before: getCells(at - 1, at - 2), after: getCells(at, at + 1) }),
    };
  });

/** `order` lists the old index of every line of the result; null is a new line. References follow their cells. */
function rearrange(
  content: TableContent,
  axis: TableAxis,
  order: (number | null)[],
  isMoved?: Rearrangement['isMoved'],
) {
  const lines = toLines(content.data, axis);
  const ids = getLineIds(content);
  const newIds = order.map((old) => (old === null ? createNodeKey() : ids[axis][old]));
  const rearrangement = { ...getRearrangement(axis, ids[axis], newIds), isMoved };

  function followLine(line: TableCell[], index: number) {
    const followed = line.map((cell) => followReferences(cell, rearrangement, index));
    return shallowEqual(followed, line) ? line : followed;
  }
  const newLines = order.map((old, index) =>
    old === null ? createLineAt(lines, order.indexOf(null)) : followLine(lines[old], index),
  );
  const getWidth = (old: number | null) => (old === null ? TABLE_DEFAULT_COLUMN_WIDTH : content.colWidthsGU[old]);
  const colWidthsGU = axis === 'col' ? snapWidths(order.map(getWidth)) : content.colWidthsGU;
  return { data: toLines(newLines, axis), colWidthsGU, lineIds: { ...ids, [axis]: newIds } };
}

const getIndexes = ({ data }: TableContent, axis: TableAxis): (number | null)[] => range(getTableSize(data)[axis]);

export const getRoomLeft = ({ data }: TableContent, axis: TableAxis) => TABLE_MAX_SIZE[axis] - getTableSize(data)[axis];

/** Inserts as many of the lines as the table has room for. */
export function insertLines(content: TableContent, axis: TableAxis, at: number, count: number): TableContent {
  const added = Math.min(count, getRoomLeft(content, axis));
  if (added <= 0) return content;
  return rearrange(content, axis, getIndexes(content, axis).toSpliced(at, 0, ...range(added).map(() => null)));
}

/** A table cannot lose all its lines: it then stays as it is. */
export function removeLines(content: TableContent, axis: TableAxis, indexes: number[]): TableContent {
  const order = getIndexes(content, axis).filter((_old, index) => !indexes.includes(index));
  return order.length > 0 ? rearrange(content, axis, order) : content;
}

/** `first` is the index that the first of the lines has afterwards. */
export function moveLines(content: TableContent, axis: TableAxis, moved: Span, first: number): TableContent {
  const isMoved = (index: number) => isInSpan(moved, index);
  const others = getIndexes(content, axis).filter((_old, index) => !isMoved(index));
  return rearrange(content, axis, others.toSpliced(first, 0, ...getSpanIndexes(moved)), isMoved);
}

/** Adds lines at the end until the table is at least of this size. */
export function growTable(content: TableContent, size: CellCoords): TableContent {
  const { row, col } = getTableSize(content.data);
  return insertLines(insertLines(content, 'row', row, size.row - row), 'col', col, size.col - col);
}
