import type { Action } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { COMMENTS_DELETE } from '#common/comments/commentConstants.ts';
import { getNamedIds } from '#common/elements/elementActionKinds.ts';
import type {
  ElementDeleteAction,
  ElementMove,
  ElementMoveMultiAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_DELETE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  RICH_TEXT_KEYS,
} from '#common/elements/elementConstants.ts';
import { ELEMENT_EDIT_START } from '#common/elements/selectionConstants.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAt } from '#common/elements/utils/expectedElement.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import type { ElementEditStartAction } from '../../element/editing/currentlyEditingActions.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getEditedElementIds } from '../socket/editedElementIds.ts';
import type { HeardEdits } from './heardEdits.ts';
import { createUndoAction } from './middleware/createUndoAction.ts';
import { previewElementChange } from './previewElementChange.ts';
import { spareOthersWork } from './spareOthersWork.ts';
import type { UndoPair } from './undoRedoStackActions.ts';
import { withExpectations } from './withExpectations.ts';

/** An editor lives only in the one selected element, or in a to-do of it, and selections are not repeated. */
const opensStrayEditor = (state: RootState, action: Action) =>
  isAction<ElementEditStartAction>(action, ELEMENT_EDIT_START) &&
  getSingleSelectedElementId(state) !== (getTaskListAncestorId(getElements(state), action.id) ?? action.id);

function withCompanions(action: Action, isUndo: boolean): Action[] {
  if (!isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) return [action];
  const { batchUndoActions = [], batchRedoActions = [], ...update } = action;
  return [update, ...(isUndo ? batchUndoActions : batchRedoActions)];
}

/** The elements that a step was to delete or to move, and that stay elsewhere. What has only made way is not missed. */
function listKept(state: RootState, recorded: Action | undefined, replayed: Action | undefined) {
  const replayedIds = new Set(replayed && getNamedIds(replayed));
  const isKept = ({ id }: { id: string }) => getElements(state).has(id) && !replayedIds.has(id);
  if (recorded && isAction<ElementDeleteAction>(recorded, ELEMENT_DELETE)) return [recorded].filter(isKept);
  if (!recorded || !isAction<ElementMoveMultiAction>(recorded, ELEMENT_MOVE_MULTI)) return [];
  const isMissed = ({ id, location, autoPush }: ElementMove) =>
    !autoPush && !isAt(getElements(state).get(id), location);
  return recorded.moves.filter(isMissed).filter(isKept);
}

/** The action with the texts that it replays as they stand in a state. */
function withTextsOf(state: RootState, recorded: Action | undefined, replayed: Action): Action | undefined {
  if (!recorded || !isAction<ElementUpdateAction>(recorded, ELEMENT_UPDATE)) return recorded;
  const replayedUpdates = isAction<ElementUpdateAction>(replayed, ELEMENT_UPDATE) ? replayed.updates : [];
  const updates = recorded.updates.map((update) => {
    const recordedKeys = RICH_TEXT_KEYS.filter((key) => key in update.changes);
    const keys = recordedKeys.filter((key) =>
      replayedUpdates.some(({ id, changes }) => id === update.id && key in changes),
    );
    if (keys.length === 0) return update;
    const element = getElements(state).get(update.id);
    const texts = Object.fromEntries(keys.map((key) => [key, getContentField(element, key) ?? null]));
    return { ...update, changes: { ...update.changes, ...texts } };
  });
  return { ...recorded, updates } as Action;
}

type ReplayPlan = { actions: Action[]; pairs: UndoPair[]; keptIds: string[] };

/**
 * The actions that undo a step, newest pair first, or redo it, oldest first; and its pairs for the way back.
 * In those a deleted element is made anew as it is now: an upload may have filled it since it was created. `keptIds`
 * names the elements that stay though they should have gone.
 */
export function planReplay(
  stateBefore: RootState,
  recorded: UndoPair[],
  isUndo: boolean,
  since: HeardEdits,
): ReplayPlan {
  const [own, opposite] = isUndo ? (['undo', 'redo'] as const) : (['redo', 'undo'] as const);
  const inReplayOrder = (pairs: UndoPair[]) => (isUndo ? pairs.toReversed() : pairs);
  const actions: Action[] = [];
  const keptIds: string[] = [];
  const untypedIds: string[] = [];
  let state = stateBefore;

  const pairs = inReplayOrder(recorded).map((pair) => {
    const action = pair[own] && spareOthersWork(state, pair[own], pair[opposite], since);
    keptIds.push(...listKept(state, pair[own], action).map(({ id }) => id));
    if (!action && pair[own]?.type === ELEMENT_SET_TYPE) untypedIds.push(...getEditedElementIds(pair[own]));
    if (!action || opensStrayEditor(state, action)) return pair;

    const restore = [ELEMENT_DELETE, COMMENTS_DELETE].includes(action.type) && createUndoAction(state, action);
    actions.push(...withCompanions(withExpectations(state, action, pair[opposite]), isUndo));
    const before = state;
    state = previewElementChange(state, action);
    if (restore) return { ...pair, [opposite]: restore };
    // The way back begins at what stands now, and so puts each word where it was.
    return {
      ...pair,
      [own]: withTextsOf(state, pair[own], action),
      [opposite]: withTextsOf(before, pair[opposite], action),
    };
  });

  if (untypedIds.length === 0) return { actions, pairs: inReplayOrder(pairs), keptIds };
  // An element that keeps its type keeps all that the step has done to it: half of it would fit neither type.
  const concernsOthers = ({ undo }: UndoPair) => !getEditedElementIds(undo).some((id) => untypedIds.includes(id));
  return planReplay(stateBefore, recorded.filter(concernsOthers), isUndo, since);
}
