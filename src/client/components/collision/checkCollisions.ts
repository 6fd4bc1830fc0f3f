import { sortBy } from 'es-toolkit';
import { getLinkedElementId, getParentId, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCurrentlyEditingElement, getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getBoxChange, type SizeChange, shiftNeighbours } from './collisionActions.ts';
import { collisionDetectionManager } from './collisionDetectionManager.ts';
import { noteAccidents, takeReturnedBox } from './settleShifts.ts';
import { getRecentChange, getTypingTransactionId } from './shiftCause.ts';

function isOrHolds(state: RootState, elementId: string, innerIds: readonly string[]) {
  const ids = new Set(innerIds);
  for (const id of ids) ids.add(getParentId(getElements(state).get(id)) ?? id);
  return ids.has(elementId);
}

/** All that shows what is being typed: the synced copies of a note grow with it. */
function getTypedIds(state: RootState) {
  const originalId = getLinkedElementId(getCurrentlyEditingElement(state));
  const copies = getElements(state).filter((element) => getLinkedElementId(element) === originalId);
  return [...copies.keys()];
}

const waitingChanges: Parameters<typeof shiftNeighbours>[0][] = [];

/**
 * Makes way for all that has grown in one frame, as when many pictures get a caption. From the bottom up: a neighbour
 * that already lies on the next one would count as a pile.
 */
const shiftForWaitingChanges = (): AppThunk => (dispatch, getState) => {
  const elements = getElements(getState());
  const changes = sortBy(waitingChanges.splice(0), [({ elementId }) => -(getYPosition(elements.get(elementId)) ?? 0)]);
  const getFormerTop = (id: string) => getYPosition(elements.get(id));
  for (const change of changes) dispatch(shiftNeighbours({ ...change, getFormerTop }));
};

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
    const returned = returnedBox && { before: returnedBox, stayingIds: undefined };
    if (boxChange) dispatch(noteAccidents([{ ...boxChange, ...returned }]));
    if (returnedBox) return;

    const editedId = getCurrentlyEditingId(getState());
    const typedId = editedId && isOrHolds(getState(), elementId, getTypedIds(getState())) ? editedId : undefined;
    if (!enabled || (!typedId && !temporarilyEnabled && !recentChange)) return;
    if (recentChange?.isAmidDrawing && !typedId && !isOrHolds(getState(), elementId, recentChange.ids)) return;

    // What makes no step, such as a picture on its way, says nothing of what is written elsewhere meanwhile.
    const hasNoStep = recentChange?.transactionId === IGNORE_UNDO_REDO_TRANSACTION_ID;
    const isElsewhere = hasNoStep && !isOrHolds(getState(), elementId, recentChange.ids);
    // A synced copy grows by what was saved, and only the text itself by what is written after that.
    const isUnsaved = recentChange?.isWrittenSince && typedId && isOrHolds(getState(), elementId, [typedId]);
    const stepId = typedId && (isElsewhere || isUnsaved) ? undefined : recentChange?.transactionId;
    const transactionId = stepId ?? getTypingTransactionId(typedId ?? elementId);
    const count = waitingChanges.push({ ...change, transactionId, isLocal: recentChange?.isLocal });
    // The shift waits for the next task: what is moved inside the size observer is not reported in the same frame.
    if (count === 1) setTimeout(() => dispatch(shiftForWaitingChanges()));
  };
