import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { changeSelectionTo } from '../../element/selection/selectionActions.ts';
import { getEventSelectionMode } from '../../element/selection/selectionUtils.ts';
import { scrollNearEdges } from '../dnd/edgeScroll.ts';
import { getMarqueeSelection, type MarqueeRect, type MarqueeStart } from './selectionMarqueeUtils.ts';

/** A press that moves less is a click. */
const START_DISTANCE_PX = 3;

type MarqueeTracking = MarqueeStart & {
  /** Scrolls while the pointer is near or beyond its edges. */
  viewport: HTMLElement;
  /** Asked at most once a frame, after the pointer has moved or the viewport has scrolled under it. */
  measure: (pointer: Point) => { rect: MarqueeRect; hitIds: string[] } | undefined;
};

/** Selects what the marquee meets until the button is released. Returns the function that ends it sooner. */
export function trackMarquee({ press, store, setActive, draw, viewport, measure }: MarqueeTracking) {
  const mode = getEventSelectionMode(press);
  const selectedBefore = getSelectedElementIdSet(store.getState());
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true };
  let pointer: Point | null = null;
  let frame: number | undefined;

  function flush() {
    if (frame === undefined || !pointer) return;
    cancelAnimationFrame(frame);
    frame = undefined;
    const marquee = measure(pointer);
    if (!marquee) return;
    draw(marquee.rect);
    store.dispatch(changeSelectionTo(getMarqueeSelection(mode, selectedBefore, marquee.hitIds)));
  }

  function schedule() {
    if (pointer) frame ??= requestAnimationFrame(flush);
  }

  function stop() {
    listeners.abort();
    if (!pointer) return;
    pointer = null;
    setActive(false);
  }

  function finish() {
    flush();
    stop();
  }

  function handleMouseMove({ clientX, clientY, buttons }: MouseEvent) {
    // Without a pressed button, the release went to somebody else, such as a menu of the system.
    if (buttons === 0) return finish();
    if (!pointer) {
      if (Math.hypot(clientX - press.clientX, clientY - press.clientY) < START_DISTANCE_PX) return;
      setActive(true);
    }
    pointer = getPoint(clientX, clientY);
    schedule();
    scrollNearEdges(viewport, () => pointer);
  }

  window.addEventListener('mousemove', handleMouseMove, options);
  window.addEventListener('mouseup', finish, options);
  window.addEventListener('keydown', ({ key }) => key === 'Escape' && stop(), options);
  // Only the selection of text is cancelled: a cancelled press would also leave the focus in the field that has it.
  window.addEventListener('selectstart', (event) => event.preventDefault(), options);
  viewport.addEventListener('scroll', schedule, options);
  return stop;
}
