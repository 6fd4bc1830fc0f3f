import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { scrollNearEdges } from '../dnd/edgeScroll.ts';

/** A press that moves less is a click. */
const START_DISTANCE_PX = 3;

type MarqueeTracking = {
  press: MouseEvent;
  /** Scrolls while the pointer is near or beyond its edges. */
  viewport: HTMLElement;
  onStart: () => void;
  /** At most once a frame, after the pointer has moved or the viewport has scrolled under it. */
  onMove: (pointer: Point) => void;
  onEnd: () => void;
};

/** Follows a press until the button is released. Returns the function that ends it sooner. */
export function trackMarquee({ press, viewport, onStart, onMove, onEnd }: MarqueeTracking) {
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true };
  let pointer: Point | null = null;
  let frame: number | undefined;

  function flush() {
    if (frame === undefined || !pointer) return;
    cancelAnimationFrame(frame);
    frame = undefined;
    onMove(pointer);
  }

  function schedule() {
    if (pointer) frame ??= requestAnimationFrame(flush);
  }

  function stop() {
    listeners.abort();
    if (!pointer) return;
    pointer = null;
    onEnd();
  }

  function finish() {
    flush();
    stop();
  }

  function handleMouseMove({ clientX, clientY, buttons }: MouseEvent) {
    // The release went to somebody else, such as a menu of the system.
    if (buttons === 0) return finish();
    if (!pointer) {
      if (Math.hypot(clientX - press.clientX, clientY - press.clientY) < START_DISTANCE_PX) return;
      onStart();
    }
    pointer = getPoint(clientX, clientY);
    schedule();
    scrollNearEdges(viewport, () => pointer);
  }

  window.addEventListener('mousemove', handleMouseMove, options);
  window.addEventListener('mouseup', finish, options);
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && stop(), options);
  // Cancelling the press itself would also keep the focus in the field that has it.
  window.addEventListener('selectstart', (event) => event.preventDefault(), options);
  viewport.addEventListener('scroll', schedule, options);
  return stop;
}
