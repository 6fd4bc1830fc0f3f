import { clamp } from '#common/maths/clamp.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

const EDGE_WIDTH_PX = 56;
/** In pixels per millisecond, at the very edge. */
const TOP_SPEED = 1.1;
/** A drag that only crosses the edge, as one from the toolbar does, scrolls nothing. */
const START_DELAY_MS = 250;
/** A drag stops at the end of the board, so that it can still be led to what lies there. */
const STOP_AT_END_MS = 1000;
/** A frame that came very late must not make the canvas jump. */
const LONGEST_STEP_MS = 50;

/** The least speed in the outermost 16 px or so. Further in, the pointer more likely places something near the edge. */
const PUSHING_SPEED = TOP_SPEED / 2;

const getPull = (distanceToEdge: number) => clamp(0, 1, 1 - distanceToEdge / EDGE_WIDTH_PX) ** 2;

const getSpeed = (position: number, start: number, end: number) =>
  (getPull(end - position) - getPull(position - start)) * TOP_SPEED;

function getVelocity(viewport: Element, { x, y }: Point): Point {
  const { left, top } = viewport.getBoundingClientRect();
  const coveredHeight = Number.parseFloat(getComputedStyle(viewport).scrollPaddingBottom) || 0;
  const bottom = top + viewport.clientHeight - coveredHeight;
  return { x: getSpeed(x, left, left + viewport.clientWidth), y: getSpeed(y, top, bottom) };
}

/** Answers the part of the velocity that pushes against an end of the scroll range. */
function scrollFor(viewport: Element, { x, y }: Point, elapsed: number): Point {
  const { scrollLeft, scrollTop } = viewport;
  viewport.scrollBy(Math.round(x * elapsed), Math.round(y * elapsed));
  const getPush = (speed: number, hasMoved: boolean) =>
    !hasMoved && Math.abs(speed) >= PUSHING_SPEED && Math.abs(speed * elapsed) >= 1 ? speed : 0;
  return { x: getPush(x, viewport.scrollLeft !== scrollLeft), y: getPush(y, viewport.scrollTop !== scrollTop) };
}

const scrolling = new WeakSet<Element>();

/**
 * Scrolls the viewport for as long as the pointer stays near one of its edges; call it whenever the pointer moves.
 * `getPointer` answers null once the drag has left the viewport or ended.
 * `onPushAtEnd` is called in each frame in which the pointer is at the very edge and nothing is left to scroll, but
 * only after a stop there.
 */
export function scrollNearEdges(
  viewport: Element,
  getPointer: () => Point | null,
  onPushAtEnd?: (direction: Point) => void,
) {
  if (scrolling.has(viewport)) return;
  scrolling.add(viewport);

  let lastTime = performance.now();
  const startTime = lastTime + START_DELAY_MS;
  let stopEnd: number | undefined;

  const step = (time: number) => {
    const pointer = getPointer();
    const velocity = pointer && getVelocity(viewport, pointer);
    if (!velocity || (velocity.x === 0 && velocity.y === 0)) {
      scrolling.delete(viewport);
      return;
    }

    const elapsed = Math.min(time - lastTime, LONGEST_STEP_MS);
    if (time >= startTime) {
      const push = scrollFor(viewport, velocity, elapsed);
      if (push.x || push.y) {
        stopEnd ??= time + STOP_AT_END_MS;
        if (time >= stopEnd) onPushAtEnd?.(push);
      }
    }
    lastTime = time;
    requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}
