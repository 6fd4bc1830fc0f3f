import type { DrawingPathRecord } from '../drawingModel.ts';

/** A line of even width, two units wide. */
export const strokeThrough = (id: string, ...points: [x: number, y: number][]): DrawingPathRecord => ({
  id,
  size: 2,
  color: null,
  thinning: 0,
  points: points.map(([x, y]) => [x, y, 0]),
});
