import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import {
  CURSOR_STATUS,
  type CursorStatus,
  type CursorType,
  type LiveCursor,
} from '#common/users/liveCursor/liveCursorConstants.ts';

const MOVE_INTERVAL = 120;
/** A pointer that only brushes past the edge neither goes nor comes. */
const STATUS_DELAYS = { HIDE: 30, SHOW: 160 };

type CursorTracking = {
  eventListenerNode: HTMLElement;
  cursorType: CursorType;
  /** From a point of the window to grid units on the board's plane. */
  toBoardPoint(clientPoint: Point): Point;
  send(fields: LiveCursor): void;
};

/** Reports the pointer over a surface. Answers the function that ends it. */
export function trackLiveCursor({ eventListenerNode, cursorType, toBoardPoint, send }: CursorTracking) {
  let status: CursorStatus = CURSOR_STATUS.SHOW;
  let pointer: Point | undefined;
  let hasMoved = false;
  let moveTimer: ReturnType<typeof setTimeout> | undefined;
  let statusTimer: ReturnType<typeof setTimeout> | undefined;

  function sendMove() {
    moveTimer = undefined;
    if (!hasMoved || !pointer) return;
    hasMoved = false;
    send({ ...toBoardPoint(pointer), status });
    moveTimer = setTimeout(sendMove, MOVE_INTERVAL);
  }

  function noteMove() {
    hasMoved = true;
    if (moveTimer === undefined) sendMove();
  }

  function handleMove({ clientX, clientY }: MouseEvent) {
    pointer = getPoint(clientX, clientY);
    noteMove();
  }

  const changeStatusTo = (next: CursorStatus) => () => {
    clearTimeout(statusTimer);
    if (next === status) return;
    statusTimer = setTimeout(() => {
      status = next;
      send({ cursorType, status });
    }, STATUS_DELAYS[next]);
  };

  const listening = new AbortController();
  const { signal } = listening;
  // Moves are captured, because a drop target keeps the events of a drag to itself.
  eventListenerNode.addEventListener('pointermove', handleMove, { signal, capture: true });
  eventListenerNode.addEventListener('dragover', handleMove, { signal, capture: true });
  eventListenerNode.addEventListener('dragenter', changeStatusTo(CURSOR_STATUS.SHOW), { signal, capture: true });
  eventListenerNode.addEventListener('pointerenter', changeStatusTo(CURSOR_STATUS.SHOW), { signal });
  eventListenerNode.addEventListener('pointerleave', changeStatusTo(CURSOR_STATUS.HIDE), { signal });
  // The board moves under a pointer that stands still.
  eventListenerNode.addEventListener('scroll', noteMove, { signal });
  send({ cursorType });

  return () => {
    listening.abort();
    clearTimeout(moveTimer);
    clearTimeout(statusTimer);
  };
}
