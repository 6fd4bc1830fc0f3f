import type { Point } from '#common/maths/geometry/geometryTypes.ts';

/** The size in whole grid units. It has no height for as long as the drag has only gone sideways. */
export type DraggedSize = {
  width: number;
  height?: number;
  /** The change of height while Shift is held or `isFrameFree`, for a box whose height otherwise follows its width. */
  heightChange?: number;
};

/** A press that moves less than this many pixels is a click. */
const CLICK_TOLERANCE_PX = 3;

/** The tolerance in grid units: no hand drags straight, and a note that only gets wider goes on following its text. */
const SIDEWAYS_TOLERANCE = 2;

type ResizeGesture = {
  press: PointerEvent;
  /** The element's node, whose top left corner stays where it is. */
  node: Element;
  /** The pixels of the window that one grid unit takes at present. */
  getUnitPx: () => number;
  isFrameFree?: boolean;
  onStart: () => void;
  onChange: (size: DraggedSize) => void;
  /** Called at the end of a drag, if `onStart` was; without a size when it was called off. */
  onEnd: (size?: DraggedSize) => void;
};

/** Follows a press on a resize handle, be it of a mouse, a pen or a finger. Answers the function that calls it off. */
export function trackResizeGesture({ press, node, getUnitPx, isFrameFree, onStart, onChange, onEnd }: ResizeGesture) {
  // The size is counted from the element's corner each time, so that the canvas may scroll or zoom meanwhile.
  function toUnits(clientX: number, clientY: number): Point {
    const { left, top } = node.getBoundingClientRect();
    return { x: (clientX - left) / getUnitPx(), y: (clientY - top) / getUnitPx() };
  }

  const { right, bottom } = node.getBoundingClientRect();
  const corner = toUnits(right, bottom);
  const grip = toUnits(press.clientX, press.clientY);
  const listeners = new AbortController();
  let size: DraggedSize | undefined;

  function follow({ pointerId, clientX, clientY, shiftKey }: PointerEvent) {
    if (pointerId !== press.pointerId) return;
    if (!size && Math.hypot(clientX - press.clientX, clientY - press.clientY) < CLICK_TOLERANCE_PX) return;
    if (!size) onStart();

    const { x, y } = toUnits(clientX, clientY);
    const hasHeight = size?.height !== undefined || Math.abs(y - grip.y) > SIDEWAYS_TOLERANCE;
    const width = Math.round(corner.x + x - grip.x);
    const height = hasHeight ? Math.round(corner.y + y - grip.y) : undefined;
    const startHeight = Math.round(corner.y);
    const heightChange = shiftKey || isFrameFree ? (height ?? startHeight) - startHeight : undefined;
    if (size?.width === width && size.height === height && size.heightChange === heightChange) return;

    size = { width, height, heightChange };
    onChange(size);
  }

  function end(finalSize?: DraggedSize) {
    if (listeners.signal.aborted) return;
    listeners.abort();
    if (size) onEnd(finalSize);
  }

  function cancelOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    event.stopImmediatePropagation();
    end();
  }

  const options = { capture: true, signal: listeners.signal };
  window.addEventListener('pointermove', follow, options);
  window.addEventListener('pointerup', ({ pointerId }) => pointerId === press.pointerId && end(size), options);
  window.addEventListener('pointercancel', ({ pointerId }) => pointerId === press.pointerId && end(), options);
  window.addEventListener('keydown', cancelOnEscape, options);
  return () => end();
}
