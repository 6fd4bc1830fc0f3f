import { roundDecimal } from '../../maths/roundToStep.ts';
import type { DrawingPathRecord } from '../drawingModel.ts';

/** A line of even width, two units wide. */
export const strokeThrough = (id: string, ...points: [x: number, y: number][]): DrawingPathRecord => ({
  id,
  size: 2,
  color: null,
  thinning: 0,
  points: points.map(([x, y]) => [x, y, 0]),
});

/** A few seconds of a hand that writes, on the paper of a sketch. A pen reports its place 240 times a second. */
export function writeStroke(id: string, left: number, top: number, seconds = 1.25): DrawingPathRecord {
  const points = Array.from({ length: 240 * seconds }, (_, report) => {
    const time = report / 240;
    const height = 23 + 12 * Math.sin(5 * time + left);
    const [x, y] = [82 * time + 11 * Math.cos(22 * time), height * Math.sin(22 * time + Math.sin(3 * time))];
    return [roundDecimal(left + x, 1), roundDecimal(top + y, 1), 0.5] as const;
  });
  return { id, size: 13, color: null, thinning: 0, hasPressure: true, points };
}
