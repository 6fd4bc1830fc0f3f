import { sum } from 'es-toolkit';
import { shiftFormula } from './formula/formulaReferences.ts';
import { isFormula } from './tableCellDataPropertyUtils.ts';
import { type Bounds, getBounds, getSpanLength, isInBounds, isInSpan, type Span } from './tableCellSelectionUtils.ts';
import type { CellCoords, CellSelectionRange, TableCell, TableContent } from './tableTypes.ts';

/** Rows and cells outside the ranges keep their identity. */
export function updateCells(
  content: TableContent,
  ranges: CellSelectionRange[],
  update: (cell: TableCell, coords: CellCoords) => TableCell,
): TableContent {
  const areas = ranges.map(getBounds);
  const data = content.data.map((cells, row) => {
    if (!areas.some((area) => isInSpan(area.row, row))) return cells;
    const updated = cells.map((cell, col) =>
      areas.some((area) => isInBounds(area, { row, col })) ? update(cell, { row, col }) : cell,
    );
    return updated.every((cell, col) => cell === cells[col]) ? cells : updated;
  });
  return { ...content, data };
}

/** The index within the span that a repetition of the span puts at the given index. */
function wrapIntoSpan(span: Span, index: number) {
  const length = getSpanLength(span);
  return span.first + ((((index - span.first) % length) + length) % length);
}

/** Repeats whole cells over the target. Their formulas are shifted. */
export const fillCells = (content: TableContent, source: Bounds, target: CellSelectionRange) =>
  updateCells(content, [target], (cell, { row, col }) => {
    if (isInBounds(source, { row, col })) return cell;
    const from = { row: wrapIntoSpan(source.row, row), col: wrapIntoSpan(source.col, col) };
    const copied = content.data[from.row][from.col];
    if (!isFormula(copied.value)) return copied;
    return { ...copied, value: shiftFormula(copied.value, { row: row - from.row, col: col - from.col }) };
  });

/** The source drawn out to a cell, in the one direction in which that lies farther away. */
export function getFillBounds(source: Bounds, to: CellCoords): Bounds {
  const getDistance = ({ first, last }: Span, index: number) => Math.max(first - index, index - last, 0);
  const axis = getDistance(source.col, to.col) > getDistance(source.row, to.row) ? 'col' : 'row';
  const { first, last } = source[axis];
  return { ...source, [axis]: { first: Math.min(first, to[axis]), last: Math.max(last, to[axis]) } };
}

/** The element is as wide as its columns. */
export const getTableWidth = ({ colWidthsGU }: TableContent) => Math.round(sum(colWidthsGU));
