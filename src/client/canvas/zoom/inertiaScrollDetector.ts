const EVENT_HISTORY_COUNT = 4;
/** In milliseconds. A longer gap ends a scroll. */
const NEW_EVENT_TIME_DIFFERENCE_THRESHOLD = 300;
const STANDARD_ANIMATION_FRAME = 1000 / 60;
/** Until so many gaps have been seen, their mean says little. */
const RELIABLE_GAP_COUNT = 20;
/** Deltas up to this size are too coarse to be compared. */
const SMALL_DELTA = 3;

/** `weighted` is what the delta would have been in one standard frame. */
type Delta = { raw: number; weighted: number };
type WheelRecord = { timeStamp: number; timeDifference: number; x: Delta; y: Delta };

function isInertiaScrollInDirection(history: Delta[]) {
  const [previous, last] = history.slice(-2);
  if (!previous || !last || last.raw === 0 || last.raw * previous.raw < 0) return false;

  const sizes = history.map(({ weighted }) => Math.abs(weighted));
  const change = last.weighted / previous.weighted;
  const isJolt = sizes.slice(-2).every((size) => size > SMALL_DELTA) && (change > 2 || change < 0.4);
  const isAccelerating = sizes.every((size, index) => size > (sizes[index - 1] ?? -1));
  return !isJolt && !isAccelerating;
}

/** Tells the events that a trackpad goes on sending after the fingers have left from those of a push. */
export function createInertiaScrollDetector() {
  let history: WheelRecord[] = [];
  let gapCount = 0;
  let meanGap = 0;

  /** Answers whether the gap is one that distorts its event's deltas. */
  function addGap(gap: number) {
    if (gap > NEW_EVENT_TIME_DIFFERENCE_THRESHOLD) return false;
    gapCount += 1;
    meanGap += (gap - meanGap) / gapCount;
    return gap > 0 && (gapCount < RELIABLE_GAP_COUNT || gap > 1.5 * meanGap);
  }

  return {
    addWheelEvent({ timeStamp, deltaX, deltaY }: Pick<WheelEvent, 'timeStamp' | 'deltaX' | 'deltaY'>) {
      const newest = history.length >= 2 ? history.at(-1) : undefined;
      const timeDifference = timeStamp - (newest?.timeStamp ?? 0);
      const needsWeight = newest && addGap(timeDifference);
      const toDelta = (raw: number) => ({
        raw,
        weighted: needsWeight ? Math.round((raw * STANDARD_ANIMATION_FRAME) / timeDifference) : raw,
      });
      const record = { timeStamp, timeDifference, x: toDelta(deltaX), y: toDelta(deltaY) };
      history = [...history, record].slice(-EVENT_HISTORY_COUNT);
    },

    isInertiaScroll() {
      const newest = history[EVENT_HISTORY_COUNT - 1];
      if (!newest || newest.timeDifference > NEW_EVENT_TIME_DIFFERENCE_THRESHOLD) return false;
      return (['x', 'y'] as const).some((axis) => isInertiaScrollInDirection(history.map((record) => record[axis])));
    },
  };
}
