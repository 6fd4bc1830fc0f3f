import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';

/** The pressure runs from 0 to 1, and is 0 where the input gave none. */
export type FreehandPoint = readonly [x: number, y: number, pressure: number];

/** One stroke. It is never changed in place. An absent tuning means the default. */
export type DrawingPathRecord = {
  id: string;
  size: number;
  /** A name of `DRAWING_COLORS` or a colour text. Without one, the stroke takes the ink of its ground. */
  color: string | null;
  /** How much pressure narrows the stroke. Exactly 0 makes a line of even width. */
  thinning?: number;
  smoothing?: number;
  streamline?: number;
  points: readonly FreehandPoint[];
  hasPressure?: boolean;
};

export type DrawingPaths = readonly DrawingPathRecord[];

/** Strokes in a frame of their own, scaled to the width of the element. Views show `svg`; editors read `paths`. */
export type Drawing = { paths: DrawingPaths; svg: string; width: number; height: number };

/** The element's drawing; nothing for one without a usable frame. */
export function getDrawing(element: MaybeElement): Drawing | undefined {
  const drawing = getContentField<Drawing>(element, 'drawing');
  return drawing && drawing.width > 0 && drawing.height > 0 && typeof drawing.svg === 'string' ? drawing : undefined;
}

const isPoint = (value: unknown) => Array.isArray(value) && value.length === 3 && value.every(Number.isFinite);

/** Strokes come from other people's windows, so each is checked. */
export function isDrawingPath(value: unknown): value is DrawingPathRecord {
  const { id, size, points } = (value ?? {}) as Record<string, unknown>;
  const hasPoints = Array.isArray(points) && points.length > 0 && points.every(isPoint);
  return typeof id === 'string' && Number.isFinite(size) && hasPoints;
}

export const readPaths = (value: unknown): DrawingPaths => (Array.isArray(value) ? value.filter(isDrawingPath) : []);
