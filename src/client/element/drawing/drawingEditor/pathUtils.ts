import type { DrawingPathRecord, DrawingPaths, FreehandPoint } from '#common/drawings/drawingModel.ts';
import { isCentreLine } from '#common/drawings/strokeOutline.ts';
import { roundDecimal } from '#common/maths/roundToStep.ts';
import { randomString } from '#common/uid/randomString.ts';
import { STROKE_SIZES } from './drawingEditorConstants.ts';

export type Pen = {
  strokeSize: number;
  strokeColor: string | null;
  enableDrawingInkEffect: boolean;
  /** Pixels for each unit of the drawing, before the board's zoom. */
  canvasScale: number;
};

type Tuning = Pick<DrawingPathRecord, 'thinning' | 'smoothing' | 'streamline'>;

const INK_TUNINGS: Partial<Record<number, { plain?: Tuning; pressed?: Tuning }>> = {
  [STROKE_SIZES.SMALL]: { pressed: { thinning: 0.5 } },
  [STROKE_SIZES.LARGE]: { plain: { smoothing: 0.2, streamline: 1 }, pressed: { thinning: 0.7, smoothing: 0.1 } },
  [STROKE_SIZES.EXTRA_LARGE]: { plain: { thinning: 0 }, pressed: { thinning: 0, smoothing: 0.1, streamline: 0.1 } },
};

const getTuning = ({ strokeSize, enableDrawingInkEffect }: Pen, hasPressure = false): Tuning | undefined =>
  enableDrawingInkEffect ? INK_TUNINGS[strokeSize]?.[hasPressure ? 'pressed' : 'plain'] : { thinning: 0 };

/** Ink narrows a stroke by itself; a line of even width is drawn half as wide, to look alike. */
export const getNewPathRenderedSize = (strokeSize: number, enableDrawingInkEffect: boolean) =>
  enableDrawingInkEffect || strokeSize === STROKE_SIZES.EXTRA_LARGE ? strokeSize : strokeSize / 2;

export const pointHasPressure = (point: FreehandPoint) => point[2] !== 0;

export function createPath(point: FreehandPoint, pen: Pen): DrawingPathRecord {
  const hasPressure = pen.enableDrawingInkEffect && pointHasPressure(point);
  return {
    id: randomString(6),
    size: roundDecimal(getNewPathRenderedSize(pen.strokeSize, pen.enableDrawingInkEffect) / pen.canvasScale, 2),
    color: pen.strokeColor,
    ...getTuning(pen, hasPressure),
    points: [point],
    hasPressure,
  };
}

export const withColor = (color: string | null) => (path: DrawingPathRecord) =>
  path.color === color ? path : { ...path, color };

/** The size of the pen that draws such a stroke. */
export function getPenSize(path: DrawingPathRecord, canvasScale: number) {
  const rendered = Math.max(1, Math.round(path.size * canvasScale));
  const isDrawnWith = (size: number) => getNewPathRenderedSize(size, !isCentreLine(path)) === rendered;
  return Object.values(STROKE_SIZES).find(isDrawnWith) ?? rendered;
}

export const withSize = (pen: Pen) => (path: DrawingPathRecord) => {
  const hasInk = pen.enableDrawingInkEffect && !isCentreLine(path);
  const size = roundDecimal(getNewPathRenderedSize(pen.strokeSize, hasInk) / pen.canvasScale, 2);
  if (path.size === size) return path;
  // A line of even width stays one: it has too few points left for the ink, whose width goes by their distance.
  if (isCentreLine(path)) return { ...path, size };
  const { thinning, smoothing, streamline, ...untuned } = path;
  return { ...untuned, ...getTuning(pen, path.hasPressure), size };
};

/** The strokes in another style. The list stays the same when no stroke has changed, which makes no undo step. */
export function restylePaths(
  paths: DrawingPaths,
  ids: ReadonlySet<string>,
  restyle: (path: DrawingPathRecord) => DrawingPathRecord,
) {
  const restyled = paths.map((path) => (ids.has(path.id) ? restyle(path) : path));
  return restyled.some((path, index) => path !== paths[index]) ? restyled : paths;
}

/** The strokes without the dots that the two clicks of a double click have left. */
export function withoutDotsAt(paths: DrawingPaths, [x, y]: FreehandPoint, reach: number) {
  const isDot = ({ points }: DrawingPathRecord) => points.every(([px, py]) => Math.hypot(px - x, py - y) < reach);
  return paths.filter((path, index) => index < paths.length - 2 || !isDot(path));
}
