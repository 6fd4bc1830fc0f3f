import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getBoxChange, type SizeChange, shiftNeighbours } from './collisionActions.ts';
import { collisionDetectionManager } from './collisionDetectionManager.ts';
import { noteAccidents, takeReturnedBox } from './settleShifts.ts';
import { getRecentChange, getTypingTransactionId } from './shiftCause.ts';

function isOrHolds(state: RootState, elementId: string, innerId: string) {
  const ids = new Set([innerId]);
  for (const id of ids) ids.add(getParentId(getElements(state).get(id)) ?? id);
  return ids.has(elementId);
}

/** To be told of every new measurement. Other people's changes move nothing here: their own clients see to that. */
export const checkCollisions =
  (change: SizeChange): AppThunk =>
  (dispatch, getState) => {
    const { elementId, previousSize, newSize } = change;
    const { enabled, temporarilyEnabled } = collisionDetectionManager;
    const recentChange = getRecentChange();
    const hasNewHeight = !!previousSize?.height && newSize.height > 0 && previousSize.height !== newSize.height;
    const isInserted = !previousSize && recentChange?.insertedId === elementId;
    const returnedBox = previousSize ? undefined : takeReturnedBox(elementId);
    if (!hasNewHeight && !isInserted && !returnedBox) return;

    const boxChange = getBoxChange(getState(), change);
    if (boxChange) dispatch(noteAccidents([{ ...boxChange, ...(returnedBox && { before: returnedBox }) }]));
    if (returnedBox) return;

    const editedId = getCurrentlyEditingId(getState());
    const typedId = editedId && isOrHolds(getState(), elementId, editedId) ? editedId : undefined;
    if (!enabled || (!typedId && !temporarilyEnabled && !recentChange)) return;

    const transactionId = recentChange?.transactionId ?? getTypingTransactionId(typedId ?? elementId);
    // The shift waits for the next task: what is moved inside the size observer is not reported in the same frame.
    setTimeout(() => dispatch(shiftNeighbours({ ...change, transactionId, isLocal: recentChange?.isLocal })));
  };
