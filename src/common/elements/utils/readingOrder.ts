import { sortBy } from 'es-toolkit';
import type { ImQVElement } from '../elementModel.ts';
import { getXPosition, getYPosition } from './elementPropertyUtils.ts';

/** In grid units, how much further below an element may begin and still belong to the same row. */
const ROW_TOLERANCE = 6;

/** The elements of a canvas row by row, each from left to right. */
export function inReadingOrder(elements: readonly ImQVElement[]) {
  const getTop = (element: ImQVElement) => Number(getYPosition(element) ?? 0);
  const rows: ImQVElement[][] = [];
  for (const element of sortBy(elements, [getTop])) {
    const row = rows.at(-1);
    if (row && getTop(element) - getTop(row[0]) <= ROW_TOLERANCE) row.push(element);
    else rows.push([element]);
  }
  return rows.flatMap((row) => sortBy(row, [(element) => Number(getXPosition(element) ?? 0)]));
}
