import { getStroke } from 'perfect-freehand';
import type { DrawingPathRecord } from './drawingModel.ts';

export type OutlinePoint = readonly [x: number, y: number];

/** The tuning for what a stroke does not say itself. Only the sliders of the debug toolbar change it. */
export const drawingTuning = { thinning: 0.6, smoothing: 0.5, streamline: 0.5, startTaper: 0, endTaper: 0 };

export const isCentreLine = (path: DrawingPathRecord) => path.thinning === 0;

/** The polygon around a stroke, or the middle of one of even width. `last` is false while the pointer is still down. */
export function getPathStroke(path: DrawingPathRecord, last = true): OutlinePoint[] {
  if (isCentreLine(path)) return path.points.map(([x, y]) => [x, y]);

  const outline = getStroke(
    path.points.map((point) => (path.hasPressure ? [...point] : [point[0], point[1]])),
    {
      size: path.size,
      thinning: path.thinning ?? drawingTuning.thinning,
      smoothing: path.smoothing ?? drawingTuning.smoothing,
      streamline: path.streamline ?? drawingTuning.streamline,
      start: { taper: drawingTuning.startTaper },
      end: { taper: drawingTuning.endTaper },
      simulatePressure: !path.hasPressure,
      last,
    },
  );
  return outline.flatMap(([x, y]) => (Number.isFinite(x) && Number.isFinite(y) ? [[x, y] as const] : []));
}

const toText = ([x, y]: OutlinePoint) => `${Math.round(x * 10) / 10} ${Math.round(y * 10) / 10}`;

/** A smooth curve through the middles between the points. A single point gives an empty line with round caps: a dot. */
function getStrokeSvgPathData(points: readonly OutlinePoint[], isClosed: boolean) {
  if (points.length === 0) return '';

  let data = `M${toText(points[0])}`;
  for (let index = 1; index < points.length - 1; index++) {
    const [[x, y], [nextX, nextY]] = [points[index], points[index + 1]];
    data += `Q${toText([x, y])} ${toText([(x + nextX) / 2, (y + nextY) / 2])}`;
  }
  return `${data}L${toText(points[points.length - 1])}${isClosed ? 'Z' : ''}`;
}

export const getPathData = (path: DrawingPathRecord, last = true) =>
  getStrokeSvgPathData(getPathStroke(path, last), !isCentreLine(path));
