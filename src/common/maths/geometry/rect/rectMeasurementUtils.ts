import type { Margins } from '../geometryTypes.ts';

/** The straight gap between two rectangles; 0 when they overlap or touch. */
export function distanceFromAnySide(a: Margins, b: Margins) {
  const x = Math.max(0, a.left - b.right, b.left - a.right);
  const y = Math.max(0, a.top - b.bottom, b.top - a.bottom);
  // `Math.hypot` is many times slower, and joining a large selection asks this for millions of pairs.
  return Math.sqrt(x * x + y * y);
}
