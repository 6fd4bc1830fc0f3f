import { clamp } from '#common/maths/clamp.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

const EDGE_WIDTH_PX = 56;
/** In pixels per millisecond, at the very edge. */
const TOP_SPEED = 1.1;
/** A drag that only crosses the edge, as one from the toolbar does, scrolls nothing. */
const START_DELAY_MS = 250;
/** A frame that came very late must not make the canvas jump. */
const LONGEST_STEP_MS = 50;

const getPull = (distanceToEdge: number) => clamp(0, 1, 1 - distanceToEdge / EDGE_WIDTH_PX) ** 2;

const getSpeed = (position: number, start: number, end: number) =>
  (getPull(end - position) - getPull(position - start)) * TOP_SPEED;

function getVelocity(viewport: Element, { x, y }: Point): Point {
  const { left, top } = viewport.getBoundingClientRect();
  return { x: getSpeed(x, left, left + viewport.clientWidth), y: getSpeed(y, top, top + viewport.clientHeight) };
}

const scrolling = new WeakSet<Element>();

/**
 * Scrolls the viewport for as long as the pointer stays near one of its edges; call it whenever the pointer moves.
 * `getPointer` answers null once the drag has left the viewport or ended.
 */
export function scrollNearEdges(viewport: Element, getPointer: () => Point | null) {
  if (scrolling.has(viewport)) return;
  scrolling.add(viewport);

  let lastTime = performance.now();
  const startTime = lastTime + START_DELAY_MS;

  const step = (time: number) => {
    const pointer = getPointer();
    const velocity = pointer && getVelocity(viewport, pointer);
    if (!velocity || (velocity.x === 0 && velocity.y === 0)) {
      scrolling.delete(viewport);
      return;
    }

    const elapsed = Math.min(time - lastTime, LONGEST_STEP_MS);
    if (time >= startTime) viewport.scrollBy(Math.round(velocity.x * elapsed), Math.round(velocity.y * elapsed));
    lastTime = time;
    requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}
