/*
 * Reads and replaces the scale and translation in a flat matrix, and applies the matrix to points.
 * Every setter goes through `withEntries`, which builds a new array and leaves the given one
 * alone. A missing matrix acts like the identity: it reads as scale 1 and translation 0, and lets
 * points through unchanged.
 */
import type { Point } from '../geometry/geometryTypes.ts';
import { roundToStep } from '../roundToStep.ts';

/** A matrix has 16 numbers in column-major order, as CSS `matrix3d` takes them. */
export type TransformationMatrix = readonly number[];
export type HomogeneousPoint = readonly [x: number, y: number, z: number, w: number];

type MaybeMatrix = TransformationMatrix | null | undefined;

/** A missing matrix stays missing. */
type Changed<Given extends MaybeMatrix> = Given extends TransformationMatrix ? TransformationMatrix : Given;

/**
 * An index is 4 * column + row. The scales lie on the diagonal at 0 and 5, and the translation
 * opens the last column at 12 and 13.
 */
const SCALE_X = 0;
const SCALE_Y = 5;
const TRANSLATION_X = 12;
const TRANSLATION_Y = 13;

export const IDENTITY_MATRIX: TransformationMatrix = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

/**
 * Tests the type and not the truth of the value, so 0 is kept, while undefined and NaN fall back.
 */
const numberOr = (fallback: number, value: unknown) =>
  typeof value === 'number' && !Number.isNaN(value) ? value : fallback;

/**
 * An index without a new value reads as undefined, so its old entry stays.
 */
const withEntries = <Given extends MaybeMatrix>(matrix: Given, entries: Record<number, unknown>) =>
  (matrix ? matrix.map((entry, index) => numberOr(entry, entries[index])) : matrix) as Changed<Given>;

export const getScaleX = (matrix: MaybeMatrix) => numberOr(1, matrix?.[SCALE_X]);
export const getScaleY = (matrix: MaybeMatrix) => numberOr(1, matrix?.[SCALE_Y]);
/** The canvas scales both axes alike. */
export const getScale = getScaleX;

export const getTranslationX = (matrix: MaybeMatrix) => numberOr(0, matrix?.[TRANSLATION_X]);
export const getTranslationY = (matrix: MaybeMatrix) => numberOr(0, matrix?.[TRANSLATION_Y]);
export const getTranslation = (matrix: MaybeMatrix): Point => ({
  x: getTranslationX(matrix),
  y: getTranslationY(matrix),
});

export const setScale = <Given extends MaybeMatrix>(matrix: Given, scale: number) =>
  withEntries(matrix, { [SCALE_X]: scale, [SCALE_Y]: scale });

/** An axis that the translation leaves out keeps its entry. */
export const setTranslation = <Given extends MaybeMatrix>(matrix: Given, translation?: Partial<Point> | null) =>
  withEntries(matrix, { [TRANSLATION_X]: translation?.x, [TRANSLATION_Y]: translation?.y });

/**
 * Works on the translation alone; a missing matrix is still answered as missing, as
 * `setTranslation` passes it on.
 */
export const roundTranslation = <Given extends MaybeMatrix>(matrix: Given, step = 1) =>
  setTranslation(matrix, {
    x: roundToStep(getTranslationX(matrix), step),
    y: roundToStep(getTranslationY(matrix), step),
  });

/**
 * Limits from above only, so a translation far below zero is left as it is.
 */
export const limitTranslation = <Given extends MaybeMatrix>(matrix: Given, max: Point) =>
  setTranslation(matrix, { x: Math.min(getTranslationX(matrix), max.x), y: Math.min(getTranslationY(matrix), max.y) });

export function multiplyMatrixAndPoint(matrix: MaybeMatrix, point: HomogeneousPoint): HomogeneousPoint {
  if (!matrix) return point;
  // Sums one row over the four columns. The point's fourth number multiplies the translation, so
  // it has to be 1 for a point to move fully: x = 1 with scale 2 and translation 10.5 gives 2 +
  // 10.5 = 12.5.
  const getRow = (row: number) =>
    point.reduce((sum, value, column) => sum + value * (matrix[4 * column + row] ?? 0), 0);
  return [getRow(0), getRow(1), getRow(2), getRow(3)];
}

export const transformAllPoints = (matrix: MaybeMatrix, points: readonly HomogeneousPoint[] = []) =>
  points.map((point) => multiplyMatrixAndPoint(matrix, point));
