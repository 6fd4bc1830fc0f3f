import type { ElementId } from '#common/elements/elementModel.ts';
import { badRequest } from '../../http/refusals.ts';
import { getPath } from './elementPath.ts';
import type { ElementStore } from './elementStore.ts';

export const requireAcceptable = (isAcceptable: boolean) => {
  if (!isAcceptable) throw badRequest('That is too much for one action.', 413);
};

/** In characters. No single change of the largest element comes near it. */
const MAX_READ_LENGTH = 200e6;

/** An undo or redo reads each element more often than its step has, and must not be too much where that was not. */
export const REPLAY_FACTOR = 4;

/** The store for one action, which may not name large elements again and again: each is read and written whole. */
export function limitReading(elements: ElementStore, isReplay = false): ElementStore {
  const end = elements.getReadLength() + MAX_READ_LENGTH * (isReplay ? REPLAY_FACTOR : 1);
  return {
    ...elements,
    get(id) {
      requireAcceptable(elements.getReadLength() <= end);
      return elements.get(id);
    },
  };
}

/** How often in all an action may come upon what it has gone through already. */
const MAX_REPEATED_CONTENTS = 20_000;

/** How many elements in lists an action may take along. Each is filed anew, but for what lies on a board. */
export const MAX_FILED = 10_000;

/** One board may be as large as it likes, but is not gone through again and again while everybody waits. */
export function createContentsLimit(elements: ElementStore) {
  const countedIds = new Set<ElementId>();
  /** For what holds a counted element: how much of what lies in it has been gone through. */
  const counts = new Map<ElementId, number>();
  let [repeats, filed] = [0, 0];
  return (id: ElementId) => {
    const count = elements.countWithin(id);
    if (count === 0) return;
    const path = getPath(elements, id);
    const isCounted = path.some((each) => countedIds.has(each));
    repeats += isCounted ? count : Math.min(count, counts.get(id) ?? 0);
    if (!isCounted) filed += elements.countOffBoards(id);
    requireAcceptable(repeats <= MAX_REPEATED_CONTENTS && filed <= MAX_FILED);
    countedIds.add(id);
    for (const each of path.slice(1)) counts.set(each, (counts.get(each) ?? 0) + count);
  };
}
