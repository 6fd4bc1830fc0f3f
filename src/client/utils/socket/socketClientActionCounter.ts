import type { Action } from '#common/actions/actionTypes.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';

const MAX_ACTION_TYPE_COUNT = 100;
const CLEAR_SENT_COUNT_THROTTLE_TIME = 10 * SECOND;

/** Notices a type of action that is sent suspiciously often. */
export function socketClientActionCounter() {
  const counts = new Map<string, number>();
  let windowEnd = 0;

  return {
    incrementSentActionCount({ type }: Action) {
      if (getCurrentTime() >= windowEnd) {
        counts.clear();
        windowEnd = getCurrentTime() + CLEAR_SENT_COUNT_THROTTLE_TIME;
      }
      counts.set(type, (counts.get(type) ?? 0) + 1);
    },

    /** False only for the emission that reaches the limit, so that a flood is reported once. */
    isWithinCountLimits: ({ type }: Action) => counts.get(type) !== MAX_ACTION_TYPE_COUNT,
  };
}
