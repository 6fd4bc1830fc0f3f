import { chunk } from 'es-toolkit';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';

const GAP = 2;
const MIN_ROW_LENGTH = 3;

const getRowLength = (count: number) => Math.max(MIN_ROW_LENGTH, Math.ceil(Math.sqrt(count)));

/** The corners, in grid units, at which boxes of these sizes stand in a block without touching. */
export function layOutInRows(sizes: Size[], corner: Point, rowLength = getRowLength(sizes.length)): Point[] {
  const positions: Point[] = [];
  let { y } = corner;
  for (const row of chunk(sizes, rowLength)) {
    let { x } = corner;
    for (const { width } of row) {
      positions.push({ x, y });
      x += Math.ceil(width) + GAP;
    }
    y += Math.ceil(Math.max(...row.map(({ height }) => height))) + GAP;
  }
  return positions;
}

/** The room that such a block takes. */
export const getSizeInRows = (sizes: Size[]): Size =>
  getBoundingRect(layOutInRows(sizes, { x: 0, y: 0 }).map((corner, index) => ({ ...corner, ...sizes[index] })));
