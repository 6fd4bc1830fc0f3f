import { scrollNearEdges } from '#client/canvas/dnd/edgeScroll.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getArePointsClose } from '#common/maths/geometry/point.ts';

/** A press that moves less than this many pixels is a click. */
const CLICK_TOLERANCE_PX = 4;

type PointDrag = {
  press: PointerEvent;
  viewport: HTMLElement;
  onStart: () => void;
  /** Also called when the canvas scrolls under the pointer, and when Shift changes. */
  onMove: (pointer: Point, shiftKey: boolean) => void;
  /** Called at the end of a drag, if `onStart` was. */
  onEnd: (isDropped: boolean) => void;
};

/** Stops the click that ends a drag: it would select what lies under it, or open the label. */
function swallowClick() {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('click', swallow, true);
  setTimeout(() => window.removeEventListener('click', swallow, true));
}

/** Follows a press on a handle, be it of a mouse, a pen or a finger. Escape calls it off, as does `cancel`. */
export function trackLinePointDrag({ press, viewport, onStart, onMove, onEnd }: PointDrag) {
  const listeners = new AbortController();
  const pressedAt = getClientPoint(press);
  let pointer: Point | null = null;
  let { shiftKey } = press;

  // The player of another site would swallow the events of a drag that passes over it.
  (press.target as Element).setPointerCapture?.(press.pointerId);

  const refresh = () => pointer && onMove(pointer, shiftKey);

  function follow(event: PointerEvent) {
    const place = getClientPoint(event);
    if (event.pointerId !== press.pointerId) return;
    if (!pointer && getArePointsClose(place, pressedAt, CLICK_TOLERANCE_PX)) return;
    if (!pointer) onStart();

    pointer = place;
    shiftKey = event.shiftKey;
    refresh();
    scrollNearEdges(viewport, () => pointer);
  }

  function end(isReleased: boolean) {
    listeners.abort();
    if (!pointer) return;
    // Over the toolbar or the header there is no board to drop on.
    const isOnBoard = viewport.contains(document.elementFromPoint(pointer.x, pointer.y));
    pointer = null;
    if (isReleased) swallowClick();
    onEnd(isReleased && isOnBoard);
  }

  function handleKey(event: KeyboardEvent) {
    // No shortcut may change the line, or the board, under the drag.
    event.stopImmediatePropagation();
    shiftKey = event.shiftKey;
    if (event.key !== 'Escape') return refresh();
    end(false);
    // The release is still to come, and would be a click on the handle.
    window.addEventListener('pointerup', swallowClick, { capture: true, once: true });
  }

  const options = { capture: true, signal: listeners.signal };
  window.addEventListener('pointermove', follow, options);
  // This stops a fling as `preventFling` does. The small movements of a tap are left alone, or it might be no click.
  window.addEventListener('touchmove', (event) => pointer && event.preventDefault(), { ...options, passive: false });
  window.addEventListener('pointerup', ({ pointerId }) => pointerId === press.pointerId && end(true), options);
  window.addEventListener('pointercancel', ({ pointerId }) => pointerId === press.pointerId && end(false), options);
  window.addEventListener('keydown', handleKey, options);
  window.addEventListener('keyup', handleKey, options);
  viewport.addEventListener('scroll', refresh, options);
  return { refresh, cancel: () => end(false) };
}
