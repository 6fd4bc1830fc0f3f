import type { DragDropManager } from 'dnd-core';
import { hapticsImpactMedium } from '#client/hybridApp/hapticsUtils.ts';
import { isPlatformDesktopAppMode } from '#client/platform/platformDetailsUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { radiansToDegrees } from '#common/maths/trigonometry.ts';
import { getClientPoint } from '../../dom/domEventUtil.ts';

type AngleRange = { start?: number; end?: number };

export type TouchSourceOptions = {
  /** How long a finger must rest on the source, in milliseconds. One that moves sooner scrolls. */
  delayTouchStart?: number;
  /** The directions in which a drag may start, in degrees: 90 is up, 180 right, 270 down, 360 left. */
  dragAngleRanges?: AngleRange[];
};

type Connected = { node: Element };

/** The drag sources and drop targets, by the ids that the drag-and-drop library gave them. */
export type TouchConnections = {
  manager: DragDropManager;
  sources: Map<string, Connected & TouchSourceOptions>;
  targets: Map<string, Connected>;
};

/** In pixels: neither a finger nor a pen rests quite still. */
const DELAY_MOVEMENT_THRESHOLD = 10;

/** The outermost first, as the library expects them. */
const findAround = <Entry extends Connected>(connected: Map<string, Entry>, inner: Node | null) =>
  [...connected]
    .filter(([, { node }]) => node.contains(inner))
    .sort(([, a], [, b]) => Number(b.node.contains(a.node)) - Number(a.node.contains(b.node)));

const getAngle = ({ x, y }: Point) => radiansToDegrees(Math.atan2(y, x)) + 180;

const inAngleRanges = (movement: Point, ranges: AngleRange[]) =>
  ranges.some(({ start = 0, end = 360 }) => getAngle(movement) >= start && getAngle(movement) <= end);

/** What a finger that has not begun to drag means by having moved. */
export function judgeMovement(options: TouchSourceOptions, { x, y }: Point, elapsedMs: number) {
  const { delayTouchStart = 0, dragAngleRanges } = options;
  if (Math.hypot(x, y) < DELAY_MOVEMENT_THRESHOLD) return 'rest';
  if (elapsedMs < delayTouchStart) return 'scroll';

  return !dragAngleRanges || inAngleRanges({ x, y }, dragAngleRanges) ? 'drag' : 'scroll';
}

/** Follows one touch, from its start to a drop, a scroll or a tap. */
function followTouch({ manager, sources, targets }: TouchConnections, start: TouchEvent, signal: AbortSignal) {
  const [touch] = start.changedTouches;
  const { target } = start;
  if (!touch || !(target instanceof Element) || target.closest('[data-ignore-touch-move]')) return;
  const [sourceId, source] = findAround(sources, target).at(-1) ?? [];
  if (!sourceId || !source) return;

  const [actions, monitor] = [manager.getActions(), manager.getMonitor()];
  const origin = getClientPoint(touch);
  const sourceOffset = source.node.getBoundingClientRect();
  const listeners = new AbortController();
  let isDragging = false;

  const findOwnTouch = ({ changedTouches }: TouchEvent) =>
    [...changedTouches].find(({ identifier }) => identifier === touch.identifier);

  function end({ shouldDrop }: { shouldDrop: boolean }) {
    listeners.abort();
    if (!isDragging || !monitor.isDragging()) return;
    if (shouldDrop) actions.drop();
    actions.endDrag();
  }

  const beginDrag = () => {
    if (monitor.isDragging() || !sources.has(sourceId)) return false;
    const getSourceClientOffset = () => ({ x: sourceOffset.x, y: sourceOffset.y });
    actions.beginDrag([sourceId], { clientOffset: origin, getSourceClientOffset });
    return monitor.isDragging();
  };

  function hover(point: Point) {
    const targetIds = findAround(targets, document.elementFromPoint(point.x, point.y)).map(([id]) => id);
    actions.hover(targetIds, { clientOffset: point });
  }

  const handleMove = (event: TouchEvent) => {
    const moved = findOwnTouch(event);
    if (!moved) return;
    const point = getClientPoint(moved);

    if (!isDragging) {
      const movement = { x: point.x - origin.x, y: point.y - origin.y };
      const intent = judgeMovement(source, movement, event.timeStamp - start.timeStamp);
      if (intent === 'rest') return;
      isDragging = intent === 'drag' && event.touches.length === 1 && event.cancelable && beginDrag();
      if (!isDragging) return end({ shouldDrop: false });
      hapticsImpactMedium();
    }

    event.preventDefault();
    hover(point);
  };

  function handleEnd(event: TouchEvent) {
    const lifted = findOwnTouch(event);
    if (!lifted) return;
    const shouldDrop = event.type === 'touchend';
    // The target is looked up once more: another board may have opened under a finger that rested.
    if (shouldDrop && isDragging && monitor.isDragging()) hover(getClientPoint(lifted));
    end({ shouldDrop });
  }

  function handleContextMenu(event: Event) {
    if (isPlatformDesktopAppMode(platformSingleton)) end({ shouldDrop: true });
    else if (isDragging) event.preventDefault();
  }

  /** The other fingers and the palm must not move the board under what is dragged. */
  function holdBackOthers(event: TouchEvent) {
    if (!isDragging || event.touches.length < 2) return;
    event.preventDefault();
    if (!findOwnTouch(event)) event.stopPropagation();
  }

  // The touched node itself is listened to, since it goes on getting the events when it is taken off the page.
  const options = { passive: false, signal: AbortSignal.any([signal, listeners.signal]) };
  const touched = target as HTMLElement;
  touched.addEventListener('touchmove', handleMove, options);
  touched.addEventListener('touchend', handleEnd, options);
  touched.addEventListener('touchcancel', handleEnd, options);
  window.addEventListener('contextmenu', handleContextMenu, options);
  for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
    window.addEventListener(type, holdBackOthers, { ...options, capture: true });
  }
  // Some browsers start a drag of their own on a long press.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { ...options, capture: true });
}

/** Turns touches on the drag sources into drags, until the signal aborts. */
export function listenForTouchDrags(connections: TouchConnections, signal: AbortSignal) {
  const handleStart = (event: TouchEvent) => {
    if (event.touches.length === 1) followTouch(connections, event, signal);
  };
  // The listener is not passive: otherwise, the browser would scroll without asking.
  window.addEventListener('touchstart', handleStart, { capture: true, passive: false, signal });
}
