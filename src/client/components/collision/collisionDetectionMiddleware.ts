// How the elements below one whose height changes are shifted, so that they keep their distance:
//
// 1. This middleware notes each change by this user that may change a height (shiftCause), and switches the detection on
//    until that has been drawn and measured (collisionDetectionManager).
// 2. Each new measurement is looked at: has an element grown or shrunk by this user's doing (checkCollisions)?
// 3. The boxes of all elements on the canvas tell what is shifted, and how far (calculateCollisionMoves). Where it stood
//    before is remembered, so that it can come back (collisionReducer).
// 4. The shifts become moves, which are undone together with their cause (collisionActions).
// 5. Edits of two people at once may still lay elements on each other. The later window shifts those (settleShifts).
//
// "Collision" and "push", in the names of what is stored and sent, mean such a shift.

import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementCreateAction, ElementMove, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_MOVE_MULTI,
  ElementCreationSource,
  ElementMoveOperation,
} from '#common/elements/elementConstants.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isLocationInList } from '#common/elements/utils/elementLocationUtils.ts';
import { isCard, isCommentThread, isListContainer, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentlyEditingId, isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { collisionDetectionManager } from './collisionDetectionManager.ts';
import { followChanges } from './settleShifts.ts';
import { forgetChange, HEIGHT_CHANGING_TYPES, noteChange } from './shiftCause.ts';

const isInsertion = (action: AppAction): action is AppAction & ElementCreateAction =>
  isAction<ElementCreateAction>(action, ELEMENT_CREATE) &&
  (action.creationSource === ElementCreationSource.GROUPING ||
    (action.creationSource === ElementCreationSource.CMD_ENTER &&
      (isCard(action.elementType) || isCommentThread(action.elementType))));

function entersOrLeavesList(state: RootState, { moves, moveOperation }: ElementMoveMultiAction) {
  if (moveOperation === ElementMoveOperation.COLLISION) return false;
  const parentIds = new Set(moves.flatMap(({ from, location }) => [from?.parentId ?? [], location.parentId].flat()));
  return parentIds.size > 1 && [...parentIds].some((id) => id && isListContainer(getElements(state).get(id)));
}

/** Whether something enters or leaves a column or list in which this user is writing, be it in its title. */
function changesEditedList(state: RootState, action: AppAction) {
  const elements = getElements(state);
  const listIds = getElementPathIds(elements, getCurrentlyEditingId(state)).filter((id) =>
    isListContainer(elements.get(id)),
  );
  const isInList = ({ from, location }: ElementMove) =>
    listIds.includes(location.parentId) || listIds.includes(from?.parentId ?? '');
  return flattenBatch(action).some(
    (member) =>
      isAction<ElementMoveMultiAction>(member, ELEMENT_MOVE_MULTI) &&
      member.moves.some(isInList) &&
      entersOrLeavesList(state, member),
  );
}

function mayChangeHeight(state: RootState, action: AppAction) {
  if (action.remote || action.isUndo || action.isRedo) return false;
  if (isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI)) return entersOrLeavesList(state, action);
  if (isAction<ElementCreateAction>(action, ELEMENT_CREATE))
    return isTask(action.elementType) || isLocationInList(action.location) || isInsertion(action);
  return HEIGHT_CHANGING_TYPES.has(action.type);
}

/** The elements that an action changes, and the lists that it takes them from. */
const getTouchedIds = (action: AppAction) => [
  ...getEditedElementIds(action),
  ...(isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI)
    ? action.moves.flatMap(({ from }) => from?.parentId ?? [])
    : []),
];

/** Follows the state, not the actions: a selection, a drag or an undo ends editing too. */
function followEditing(before: RootState, after: RootState, action: AppAction) {
  const editedId = getCurrentlyEditingId(after);
  const leftId = getCurrentlyEditingId(before);
  if (editedId === leftId) return;
  if (editedId) return collisionDetectionManager.enableCollisionDetection();

  collisionDetectionManager.disableCollisionDetection();
  if (action.isUndo || action.isRedo || !leftId) return;
  // The last key may not have been drawn yet.
  noteChange({ ids: [leftId] });
  collisionDetectionManager.enableCollisionDetectionTemporarily();
}

/** What was changed on the board before makes nothing grow on the one that is drawn now. */
function followBoard(before: RootState, after: RootState) {
  if (getCurrentBoardId(before) === getCurrentBoardId(after)) return;
  forgetChange();
  if (!isCurrentlyEditing(after)) collisionDetectionManager.disableCollisionDetection();
}

/** Switches the shifting of neighbours on around this user's changes. It needs the undo middleware's transactions. */
export const collisionDetectionMiddleware: AppMiddleware = (api) => (next) => (action) => {
  const { getState } = api;
  const before = getState();
  const isReversal = action.isUndo || action.isRedo;
  const changes = isReversal ? [] : flattenBatch(action);
  const change = changes.findLast((member) => mayChangeHeight(before, member));
  if (change) {
    noteChange({
      transactionId: change.transactionId,
      isLocal: change.sync === false,
      ids: changes.flatMap(getTouchedIds),
      ...(isInsertion(change) && { insertedId: change.id }),
    });
    collisionDetectionManager.enableCollisionDetectionTemporarily();
  }

  const result = next(action);
  followEditing(before, getState(), action);
  followBoard(before, getState());
  // An undo puts the neighbours back by itself, also under the note that is being edited. When somebody else changes what
  // a column holds, their window sees to its neighbours, also while this user writes in it.
  const isSeenTo = isReversal || (action.remote && changesEditedList(before, action));
  if (isSeenTo) collisionDetectionManager.pauseCollisionDetection(() => isCurrentlyEditing(getState()));
  followChanges(api, action, before);
  return result;
};
