import { range } from 'es-toolkit';
import { isFormula } from '../tableCellDataPropertyUtils.ts';
import { type Bounds, getBounds, intersectBounds, type Span } from '../tableCellSelectionUtils.ts';
import { indexIds } from '../tableLineIds.ts';
import type { CellCoords, TableAxis, TableCell } from '../tableTypes.ts';
import { getReferenceRange, parseReference, type Reference, type ReferenceIndex, writeReference } from './cellNames.ts';
import { tokenize } from './tokenize.ts';

/** The part of a reference that lies in a table of this size. */
export function getReferenceBounds(reference: Reference, size: CellCoords): Bounds | undefined {
  if (reference.some(({ row }) => row && row.index < 0)) return undefined;
  return intersectBounds(getBounds(getReferenceRange(reference)), getBounds([0, 0, size.row - 1, size.col - 1]));
}

/**
 * The references that reach into the table, with their places in the formula's text. `area` counts the different areas:
 * references to the same cells share one.
 */
export function getCellReferences(formula: string, size: CellCoords) {
  const areas = new Map<string, number>();
  return tokenize(formula).flatMap(({ kind, text, start, end }) => {
    const bounds = kind === 'reference' && getReferenceBounds(parseReference(text), size);
    if (!bounds) return [];
    const key = JSON.stringify(bounds);
    const area = areas.get(key) ?? areas.size;
    areas.set(key, area);
    return [{ bounds, area, start, end }];
  });
}

/** Changes nothing in a formula but its references. One for which `rewrite` has no answer is lost. */
function rewriteReferences(formula: string, rewrite: (reference: Reference) => Reference | undefined) {
  const texts = tokenize(formula).map(({ kind, text }) => {
    if (kind !== 'reference') return text;
    const rewritten = rewrite(parseReference(text));
    return rewritten ? writeReference(rewritten) : '#REF!';
  });
  return texts.join('');
}

/** The formula for a cell that lies so many rows and columns away. */
export const shiftFormula = (formula: string, offset: CellCoords) =>
  rewriteReferences(formula, (reference) => {
    const shift = (at: ReferenceIndex, by: number) => (at.isFixed ? at : { ...at, index: at.index + by });
    const shifted = reference.map(({ row, col }) => ({
      col: shift(col, offset.col),
      row: row && shift(row, offset.row),
    }));
    return shifted.some(({ row, col }) => col.index < 0 || (row && row.index < 0)) ? undefined : shifted;
  });

/** How the rows, or the columns, of a table were rearranged. */
export type Rearrangement = {
  axis: TableAxis;
  /** How many lines there were. */
  count: number;
  /** Gives nothing for a line that was removed. It also answers for indexes beyond the table. */
  getNewIndex: (index: number) => number | undefined;
  /** The new lines right before the one that now has this index. */
  getAddedBefore: (index: number) => Span | undefined;
  isMoved?: (index: number) => boolean;
};

/** A range keeps its lines when they still lie together; else it lets go of those that were moved away. */
function rearrangeSpan({ first, last }: Span, { count, getNewIndex, isMoved }: Rearrangement): Span | undefined {
  const cover = (indexes: number[]) => {
    const kept = indexes.flatMap((index) => getNewIndex(index) ?? []);
    return kept.length > 0 ? { first: Math.min(...kept), last: Math.max(...kept) } : undefined;
  };
  const indexes = [first, ...range(first, Math.max(first, Math.min(last, count + 1))), last];
  const all = cover(indexes);
  if (!all || !isMoved || all.last - all.first === last - first) return all;
  return cover(indexes.filter((index) => !isMoved(index))) ?? all;
}

/** The formula with its references following their cells. `line` is the new index of its own. */
const rearrangeFormula = (formula: string, rearrangement: Rearrangement, line: number) =>
  rewriteReferences(formula, (reference) => {
    const { axis } = rearrangement;
    const indexes = reference.flatMap((corner) => corner[axis]?.index ?? []);
    if (indexes.length === 0) return reference;

    const span = rearrangeSpan({ first: Math.min(...indexes), last: Math.max(...indexes) }, rearrangement);
    if (!span) return undefined;
    // What is added between a range and its formula belongs to the range: a sum counts all that is above it.
    const added = indexes.length > 1 && rearrangement.getAddedBefore(line);
    const last = added && span.last === added.first - 1 ? added.last : span.last;
    const ends = indexes[0] > indexes[1] ? [last, span.first] : [span.first, last];
    return reference.map((corner, position) => ({ ...corner, [axis]: { ...corner[axis], index: ends[position] } }));
  });

export function getRearrangement(axis: TableAxis, from: string[], to: string[]): Rearrangement {
  const indexes = indexIds(to);
  const known = new Set(from);
  // A formula may name lines that the table does not have yet: those that are added at its end take their places.
  const shift = to.findLastIndex((id) => known.has(id)) + 1 - from.length;
  const getNewIndex = (index: number) => (index < from.length ? indexes.get(from[index]) : index + shift);

  function getAddedBefore(index: number) {
    let first = index;
    while (first > 0 && !known.has(to[first - 1])) first--;
    return first < index ? { first, last: index - 1 } : undefined;
  }
  return { axis, count: from.length, getNewIndex, getAddedBefore };
}

/** Answers the very same cell when nothing that it refers to has moved. */
export function followReferences(cell: TableCell, rearrangement: Rearrangement, line: number): TableCell {
  const value = isFormula(cell.value) ? rearrangeFormula(cell.value, rearrangement, line) : cell.value;
  return value === cell.value ? cell : { ...cell, value };
}
