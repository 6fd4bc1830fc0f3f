import { getTopLeftBoundaryPoint } from '../../documentOrder/geometry/point.ts';
import { getX, getY } from '../../maths/geometry/dimensionUtil.ts';
import type { Point } from '../../maths/geometry/geometryTypes.ts';
import type { ElementLike, ElementLocation } from '../elementModel.ts';
import { isLocationOnCanvas } from './elementLocationUtils.ts';
import { getXPosition, getYPosition } from './elementPropertyUtils.ts';

/** A point or a rectangle, plain or persistent. */
type Position = object | null | undefined;

// Positions are in grid units. The origin is the board position that is drawn at the top left corner of the canvas.
export const DEFAULT_CANVAS_ORIGIN: Readonly<Point> = { x: 0, y: 0 };
export const MINIMUM_CANVAS_ORIGIN = -500;
export const MAXIMUM_CANVAS_ORIGIN = 0;
export const MAXIMUM_POSITION_VALUE = 10000;
export const MAXIMUM_CANVAS_OVERFLOW_INCREMENT = 100;

export const getRenderedCanvasPositionGridUnits = (position: Position, origin: Position = DEFAULT_CANVAS_ORIGIN) => ({
  x: getX(position) - getX(origin),
  y: getY(position) - getY(origin),
});

export function getRenderedCanvasPositionPx(position: Position, origin: Position, gridSize: number): Point {
  const { x, y } = getRenderedCanvasPositionGridUnits(position, origin);
  return { x: x * gridSize, y: y * gridSize };
}

/** Elements without a place on a canvas do not count; without any, both coordinates are infinite. */
export const getElementsTopLeftPositionGridUnits = (elements: Iterable<ElementLike>) =>
  getTopLeftBoundaryPoint(
    Array.from(elements, (element) => ({ x: getXPosition(element) ?? Infinity, y: getYPosition(element) ?? Infinity })),
  );

const round = <Value>(value: Value) => (typeof value === 'number' ? Math.round(value) : value);

/** Answers the same plain record when there is nothing to round. */
export function ensureElementPositionIsInteger<Placed extends { location?: ElementLocation } | null | undefined>(
  element: Placed,
): Placed {
  const location = element?.location;
  if (!location?.position || !isLocationOnCanvas(location)) return element;

  const position = { ...location.position, x: round(location.position.x), y: round(location.position.y) };
  if (position.x === location.position.x && position.y === location.position.y) return element;
  return { ...element, location: { ...location, position } };
}
