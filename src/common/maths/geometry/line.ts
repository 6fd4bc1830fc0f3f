/*
 * Builds segments as plain pairs of points, and measures or resizes them. Resizing keeps the start
 * where it is and moves only the end.
 */
import type { LineSegment, Point } from './geometryTypes.ts';
import { getDistance, getPoint } from './point.ts';
import { Vector } from './Vector.ts';

export const getLine = (start: Point, end: Point): LineSegment => ({ start, end });

/**
 * The step from start to end: (1, 1) to (4, 5) gives (3, 4).
 */
export const getLineVectorAsPoint = (start: Point, end: Point) => getPoint(end.x - start.x, end.y - start.y);

export const getLineLength = ({ start, end }: LineSegment) => getDistance(start, end);

/** A negative length points the segment the other way. */
export const setLineLength = ({ start, end, length }: LineSegment & { length: number }) =>
  getLine(start, Vector.lineVector(start, end).toLength(length).add(start).toObject());
