import { isEmptyObject } from 'es-toolkit';
import { joinTyping } from '#client/components/collision/shiftCause.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { mapElementUpdates } from '#client/element/actions/mapElementUpdates.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from '#client/store/storeTypes.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { type BatchAction, isBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import type { ElementDiffUpdateAction, ElementUpdate } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_DIFF_UPDATE } from '#common/elements/elementConstants.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCompanions } from '#common/elements/utils/expectedElement.ts';
import { getEditedElementIds } from '../../socket/editedElementIds.ts';
import { previewElementChange } from '../previewElementChange.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../undoRedoConstants.ts';
import { getGestureTransactionId, getUndoOperation } from '../undoRedoSelector.ts';
import { makesUndoStep } from '../undoRedoUtils.ts';
import { createRedoAction } from './createRedoAction.ts';
import { createUndoAction } from './createUndoAction.ts';

const isOwnDoing = ({ remote, mainProcess, isUndo, isRedo, transactionId }: AppAction) =>
  !remote && !mainProcess && !isUndo && !isRedo && transactionId !== IGNORE_UNDO_REDO_TRANSACTION_ID;

/** Saving a text that is stored already, or a drop where the drag began, only leaves a new stamp in `meta`. */
function changesElements(before: RootState, after: RootState, action: AppAction) {
  return getEditedElementIds(action).some((id) => {
    const [old, changed] = [getElements(before).get(id), getElements(after).get(id)];
    return ['elementType', 'location', 'content'].some((key) => old?.get(key) !== changed?.get(key));
  });
}

/** A replay says from which texts it was made, and what was there beside its changes. */
function toReplayableUpdate(after: RootState, { textBases: _old, ...update }: ElementUpdate): ElementUpdate {
  const companions = getCompanions(getElements(after).get(update.id), update.changes);
  return isEmptyObject(companions) ? update : { ...update, expected: { changes: companions } };
}

/**
 * A difference fits one text only, so undo and redo replay the whole text that it led to. From which text they were made
 * is said when they are.
 */
function toReplayable(after: RootState, action: AppAction): AppAction {
  if (!isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE))
    return mapElementUpdates(action, (update) => toReplayableUpdate(after, update));
  const { id, isCloneUpdate, cloneId } = action;
  const changes = { textContent: getTextContent(getElements(after).get(id)) };
  return updateElement({ id, changes, isCloneUpdate, cloneId });
}

/** The members of a batch make one step, and each is reverted to what the members before it have left. */
function enrichAction(stateBefore: RootState, original: AppAction): AppAction {
  if (!isOwnDoing(original)) return original;
  const dispatched = joinTyping(stateBefore, original);
  let state = stateBefore;
  /** Creations that are not in `state` yet: only a member that changes something needs to see them. */
  const created: AppAction[] = [];
  let sharedId = dispatched.transactionId || getUndoOperation(state)?.transactionId;

  function enrich(action: AppAction): AppAction | BatchAction {
    if (!isOwnDoing(action)) return action;
    if (isBatchAction(action)) return { ...action, payload: action.payload.map(enrich) };

    const isCreation = action.type === ELEMENT_CREATE;
    if (!isCreation) state = created.splice(0).reduce(previewElementChange, state);
    const before = state;
    if (isCreation) created.push(action);
    else state = previewElementChange(before, action);
    if (makesUndoStep(action)) {
      if (!isCreation && !isCommentChange(action) && !changesElements(before, state, action)) return action;
      sharedId ??= action.transactionId || getGestureTransactionId(before);
    }

    const transactionId = action.transactionId || sharedId;
    const replayable = toReplayable(state, action);
    const undo = transactionId && createUndoAction(before, replayable, state);
    if (!undo) return action;
    const undoRedoAction = { undo, redo: createRedoAction(replayable), boardId: getCurrentBoardId(before) };
    return { ...action, transactionId, undoRedoAction };
  }

  return enrich(dispatched);
}

/** Gives every undoable action of this user its transaction, and the two actions that take it back and repeat it. */
export const undoRedoMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) =>
    next(enrichAction(getState(), action));
