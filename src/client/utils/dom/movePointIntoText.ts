import { clamp } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

/** In pixels, from the edges of the text's box: far enough to be sure to hit a line. */
const LINE_INSET = 4;

/** The nearest point of the window at which the browser finds a place in the text. */
export function movePointIntoText(textNode: Element, { x, y }: Point): Point {
  const { left, right, top, bottom } = textNode.getBoundingClientRect();
  return { x: clamp(x, left + 1, right - 1), y: clamp(y, top + LINE_INSET, bottom - LINE_INSET) };
}
