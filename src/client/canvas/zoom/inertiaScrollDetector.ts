const EVENT_HISTORY_COUNT = 4;
/** In milliseconds. A longer gap ends a scroll. */
const NEW_EVENT_TIME_DIFFERENCE_THRESHOLD = 300;
const STANDARD_ANIMATION_FRAME = 1000 / 60;
/** With fewer gaps than this, their mean says little. */
const RELIABLE_GAP_COUNT = 20;
/** Deltas up to this size are too coarse to be compared. */
const SMALL_DELTA = 3;

type Delta = 'deltaX' | 'deltaY';
/** The weighted deltas are what they would have been in one standard frame. */
type WeightedDelta = 'weightedDeltaX' | 'weightedDeltaY';
type WheelRecord = Record<'timeStamp' | 'timeDifference' | Delta | WeightedDelta, number>;

const isLargerMagnitudeProp = (a: WheelRecord, b: WheelRecord, key: WeightedDelta) =>
  Math.abs(a[key]) < Math.abs(b[key]);

function isInertiaScrollInDirection(history: WheelRecord[], key: Delta, weightedKey: WeightedDelta) {
  const [previous, last] = history.slice(-2);
  if (!previous || !last || last[key] === 0 || last[key] * previous[key] < 0) return false;

  const change = last[weightedKey] / previous[weightedKey];
  const areComparable = [previous, last].every((record) => Math.abs(record[weightedKey]) > SMALL_DELTA);
  const isJolt = areComparable && (change > 2 || change < 0.4);
  const isAccelerating = history
    .slice(1)
    .every((record, index) => isLargerMagnitudeProp(history[index], record, weightedKey));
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
      const weigh = (delta: number) =>
        needsWeight ? Math.round((delta * STANDARD_ANIMATION_FRAME) / timeDifference) : delta;
      const weighted = { weightedDeltaX: weigh(deltaX), weightedDeltaY: weigh(deltaY) };
      history = [...history, { timeStamp, timeDifference, deltaX, deltaY, ...weighted }].slice(-EVENT_HISTORY_COUNT);
    },

    isInertiaScroll() {
      const newest = history[EVENT_HISTORY_COUNT - 1];
      if (!newest || newest.timeDifference > NEW_EVENT_TIME_DIFFERENCE_THRESHOLD) return false;
      return (
        isInertiaScrollInDirection(history, 'deltaY', 'weightedDeltaY') ||
        isInertiaScrollInDirection(history, 'deltaX', 'weightedDeltaX')
      );
    },
  };
}
