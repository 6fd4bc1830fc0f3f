/*
 * Snaps a point to the nearest device pixel: 10.3 becomes 10.5 at density 2, 10 at 1.
 */
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';

export function roundToPixel({ x, y }: Point): Point {
  const density = platformSingleton.features.isRetina ? 2 : 1;
  return { x: Math.round(x * density) / density, y: Math.round(y * density) / density };
}
