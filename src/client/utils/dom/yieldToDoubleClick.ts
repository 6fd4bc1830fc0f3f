import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export const DOUBLE_CLICK_MS = 500;

let lastPress: Point = { x: -1, y: -1 };

export const rememberPress = ({ clientX, clientY }: MouseEvent) => {
  lastPress = { x: clientX, y: clientY };
};

/**
 * The ref of a handle that comes up when its element is selected. Where it does so under the pointer, the second half of
 * a double click goes through it, to the element that is meant.
 */
export function yieldToDoubleClick(handle: HTMLElement | null) {
  if (!handle?.contains(document.elementFromPoint(lastPress.x, lastPress.y))) return undefined;
  handle.style.pointerEvents = 'none';
  const timer = setTimeout(() => handle.style.removeProperty('pointer-events'), DOUBLE_CLICK_MS);
  return () => clearTimeout(timer);
}
