import type { Action } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { COMMENTS_DELETE } from '#common/comments/commentConstants.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DELETE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { ELEMENT_EDIT_START } from '#common/elements/selectionConstants.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import type { ElementEditStartAction } from '../../element/editing/currentlyEditingActions.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { createUndoAction } from './middleware/createUndoAction.ts';
import { previewElementChange } from './previewElementChange.ts';
import { spareOthersWork } from './spareOthersWork.ts';
import type { UndoPair } from './undoRedoStackActions.ts';

/** An editor lives only in the one selected element, or in a to-do of it, and selections are not repeated. */
const opensStrayEditor = (state: RootState, action: Action) =>
  isAction<ElementEditStartAction>(action, ELEMENT_EDIT_START) &&
  getSingleSelectedElementId(state) !== (getTaskListAncestorId(getElements(state), action.id) ?? action.id);

function withCompanions(action: Action, isUndo: boolean): Action[] {
  if (!isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) return [action];
  const { batchUndoActions = [], batchRedoActions = [], ...update } = action;
  return [update, ...(isUndo ? batchUndoActions : batchRedoActions)];
}

/**
 * The actions that undo a step, newest pair first, or redo it, oldest first; and its pairs for the way back.
 * In those a deleted element is made anew as it is now: an upload may have filled it since it was created.
 */
export function planReplay(stateBefore: RootState, recorded: UndoPair[], isUndo: boolean) {
  const [own, opposite] = isUndo ? (['undo', 'redo'] as const) : (['redo', 'undo'] as const);
  const inReplayOrder = (pairs: UndoPair[]) => (isUndo ? pairs.toReversed() : pairs);
  const actions: Action[] = [];
  let state = stateBefore;

  const pairs = inReplayOrder(recorded).map((pair) => {
    const action = pair[own] && spareOthersWork(state, pair[own], pair[opposite]);
    if (!action || opensStrayEditor(state, action)) return pair;

    const restore = [ELEMENT_DELETE, COMMENTS_DELETE].includes(action.type) && createUndoAction(state, action);
    actions.push(...withCompanions(action, isUndo));
    state = previewElementChange(state, action);
    return restore ? { ...pair, [opposite]: restore } : pair;
  });

  return { actions, pairs: inReplayOrder(pairs) };
}
