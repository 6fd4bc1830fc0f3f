import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import type { AppMiddleware, GetState } from '../store/storeTypes.ts';
import { isElementEdit } from '../utils/socket/editedElementIds.ts';

/** The fields that an edit has written into an element. */
export type Write = { id: string; location?: ElementLocation; changes?: ElementContent };

/** What has come since each request that is under way, by store. */
const waiting = new WeakMap<GetState, Set<Write[]>>();

const listWrites = (action: AppAction & { moves?: Write[]; updates?: Write[] }) =>
  action.moves ?? action.updates ?? [action as AppAction & Write];

/**
 * Collects other people's edits that arrive before the answer does. They need not change the store: a window that has
 * missed how a note was trashed sees nothing happen when it is taken out again, while the answer may still have it in
 * the trash.
 */
export async function collectRemoteWrites<Answer>(getState: GetState, request: Promise<Answer>) {
  const writes: Write[] = [];
  const lists = waiting.get(getState) ?? new Set();
  waiting.set(getState, lists.add(writes));
  try {
    return { answer: await request, writes };
  } finally {
    lists.delete(writes);
  }
}

export const remoteWritesMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    const lists = waiting.get(getState);
    if (action.remote && lists?.size) {
      const writes = flattenBatch(action).filter(isElementEdit).flatMap(listWrites);
      for (const list of lists) list.push(...writes);
    }
    return next(action);
  };
