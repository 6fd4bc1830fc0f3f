import type { ElementId } from '#common/elements/elementModel.ts';
import { badRequest } from '../../http/refusals.ts';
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

/** One board may be as large as it likes, but is not gone through again and again while everybody waits. */
export function createContentsLimit(elements: ElementStore) {
  const seenIds = new Set<ElementId>();
  let repeats = 0;
  return (id: ElementId) => {
    for (const each of elements.getIdsWithin(id)) {
      if (seenIds.has(each)) repeats++;
      seenIds.add(each);
    }
    requireAcceptable(repeats <= MAX_REPEATED_CONTENTS);
  };
}
