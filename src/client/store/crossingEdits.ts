import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { ELEMENT_DIFF_UPDATE } from '#common/elements/elementConstants.ts';
import { isElementEdit } from '../utils/socket/editedElementIds.ts';

/** The edits kept for comparison: far more than can be on the bridge at once. */
const KEPT_EDITS = 100;

/** A difference of texts is the one edit that cannot be applied twice. */
const isRepeatable = (action: AppAction) => isElementEdit(action) && action.type !== ELEMENT_DIFF_UPDATE;

/** The window's latest edits, to tell which of them an action from the shell has passed on the bridge. */
export function createCrossingEdits() {
  const latest: AppAction[] = [];
  let sentCount = 0;

  return {
    noteSent(action: AppAction) {
      if (!isElementEdit(action)) return;
      sentCount++;
      if (latest.push(action) > KEPT_EDITS) latest.shift();
    },
    getUnseen: (seenCount: number) =>
      seenCount < sentCount
        ? latest
            .slice(seenCount - sentCount)
            .flatMap(flattenBatch)
            .filter(isRepeatable)
        : [],
  };
}
