import { mapValues } from 'es-toolkit';
import { revertConvertToClone } from '#client/element/actions/elementCopyActions.ts';
import { getComment } from '#client/element/comment/store/commentsSelector.ts';
import {
  type ElementEditStartAction,
  editingComplete,
  startEditingElement,
} from '#client/element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingState } from '#client/element/editing/currentlyEditingSelector.ts';
import type { ElementLocalDataAction } from '#client/element/local/elementLocalDataActions.ts';
import { getElementLocalData } from '#client/element/local/elementLocalDataSelector.ts';
import { getCurrentCellSelections } from '#client/element/selection/selectedElementsSelector.ts';
import { deselectElements, type ElementsSelectedAction } from '#client/element/selection/selectionActions.ts';
import type { CellSelectionsUpdateAction } from '#client/element/selection/selectionReducer.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { type LocationChangeAction, locationChanged } from '#client/routing/routingActions.ts';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import { getLocation as getRouteLocation } from '#client/routing/routingSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import {
  type CommentChangeAction,
  commentsAdd,
  commentsDelete,
  commentsUpdate,
  isCommentChange,
} from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE } from '#common/comments/commentConstants.ts';
import type { UnreplayedAction } from '#common/elements/elementActionKinds.ts';
import type {
  ElementAction,
  ElementChanges,
  ElementConvertToCloneRevertAction,
  ElementCreateAction,
  ElementDeleteAction,
  ElementMove,
  ElementMoveAndUpdateAction,
  ElementMoveMultiAction,
  ElementSetTypeAction,
  ElementUpdate,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_LOCAL_DATA_SET,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ElementUpdateType,
} from '#common/elements/elementConstants.ts';
import type { ImQVElementMap, MaybeElement } from '#common/elements/elementModel.ts';
import {
  ELEMENT_EDIT_START,
  ELEMENTS_SELECTED,
  TABLE_ELEMENT_CELL_SELECTIONS_UPDATE,
} from '#common/elements/selectionConstants.ts';
import { getBoardIdOfList } from '#common/elements/utils/elementBranchUtils.ts';
import {
  getAcl,
  getContent,
  getContentField,
  getContentKeys,
  getElementType,
  getLocation,
  getMeta,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import { withoutIconSearch } from '#common/icons/iconUtils.ts';

type UndoableAction =
  | ElementAction
  | ElementLocalDataAction
  | LocationChangeAction
  | ElementsSelectedAction
  | ElementEditStartAction
  | CellSelectionsUpdateAction;

const { DUE_DATE, TOGGLE_DUE_DATE, REACTION, TOGGLE_REACTION } = ElementUpdateType;

/** A key that had no value goes back to null: undefined would change nothing. */
const getPreviousValues = (element: MaybeElement, changes: ElementChanges = {}): ElementChanges =>
  Object.fromEntries(
    getContentKeys(changes)
      .filter((key) => changes[key] !== undefined)
      .map((key) => [key, getContentField(element, key) ?? null]),
  );

const revertCreate = ({ id, elementType, location, sync }: ElementCreateAction): ElementDeleteAction => ({
  type: ELEMENT_DELETE,
  id,
  elementType,
  location,
  sync,
});

function revertDelete(state: RootState, { id, sync }: ElementDeleteAction): ElementCreateAction | undefined {
  const element = getElements(state).get(id);
  const elementType = getElementType(element);
  const location = getLocation(element);
  if (!elementType || !location) return undefined;

  const meta = { ...getMeta(element), modifiedBy: getCurrentUserId(state) };
  return {
    type: ELEMENT_CREATE,
    id,
    elementType,
    location,
    content: withoutIconSearch(getContent(element)),
    meta,
    acl: getAcl(element),
    sync,
  };
}

/** The service changes its own list of reactions by the type of the update, so an undo has the opposite type. */
function getOppositeReaction(updateType: ElementUpdateType | undefined) {
  if (updateType === REACTION) return TOGGLE_REACTION;
  return updateType === TOGGLE_REACTION ? REACTION : undefined;
}

function getRevertUpdateType({ updateType, updates }: ElementUpdateAction, undoUpdates: ElementUpdate[]) {
  if (updateType === DUE_DATE) return undoUpdates.some(({ changes }) => changes.dueDate) ? DUE_DATE : TOGGLE_DUE_DATE;
  if (updateType === TOGGLE_DUE_DATE) return updates.some(({ changes }) => !changes.showDueDate) ? DUE_DATE : undefined;
  return getOppositeReaction(updateType);
}

function revertUpdateEntry(elements: ImQVElementMap, update: ElementUpdate): ElementUpdate {
  const { meta: _meta, undoChanges, tableBase, tableEdit, ...entry } = update;
  const element = elements.get(update.id);
  return {
    ...entry,
    changes: undoChanges ?? getPreviousValues(element, update.changes),
    location: update.location && getLocation(element),
    updateType: getOppositeReaction(update.updateType),
    ...(tableEdit && { tableBase: tableEdit, tableEdit: tableBase }),
  };
}

function revertUpdate(elements: ImQVElementMap, action: ElementUpdateAction): ElementUpdateAction {
  const { sync, silent, batchUndoActions } = action;
  const entries = action.updates.map((update) => revertUpdateEntry(elements, update));
  const updateType = getRevertUpdateType(action, entries);
  const updates = entries.map((entry) => ({ ...entry, updateType: entry.updateType ?? updateType }));
  return { type: ELEMENT_UPDATE, updates, updateType, batchUndoActions, sync, silent };
}

function revertMoves(elements: ImQVElementMap, { moves, sync }: ElementMoveMultiAction): ElementMoveMultiAction {
  const revertMove = ({ id, location, from = getLocation(elements.get(id)), autoPush, noSync }: ElementMove) =>
    from ? [{ id, location: from, from: location, boardId: getBoardIdOfList(elements, from), autoPush, noSync }] : [];
  return { type: ELEMENT_MOVE_MULTI, moves: moves.flatMap(revertMove), sync };
}

function revertMoveAndUpdate(elements: ImQVElementMap, action: ElementMoveAndUpdateAction) {
  const { type, id, touchedStrokeIds, sync } = action;
  const location = getLocation(elements.get(id));
  const changes = getPreviousValues(elements.get(id), action.changes);
  return location && { type, id, location, from: action.location, changes, touchedStrokeIds, sync };
}

function revertSetType(elements: ImQVElementMap, action: ElementSetTypeAction, elementsAfter: ImQVElementMap) {
  const { type, id, location, sync } = action;
  const elementType = getElementType(elements.get(id));
  const changes = action.undoChanges ?? getPreviousValues(elements.get(id), action.changes);
  const knownWork = getHandWork(elementsAfter.get(id));
  return (
    elementType && { type, id, elementType, changes, knownWork, location, markAsFetched: isBoard(elementType), sync }
  );
}

function revertCommentChange(state: RootState, action: CommentChangeAction) {
  const { _id, threadId } = action;
  if (action.type === COMMENTS_ADD) return commentsDelete({ _id, threadId });
  const comment = getComment(state, action);
  if (!comment) return undefined;
  if (action.type === COMMENTS_DELETE) return commentsAdd(comment);

  const contentUpdate = action.contentUpdate && {
    ...action.contentUpdate,
    changes: { reactions: comment.content?.reactions ?? [] },
    updateType: getOppositeReaction(action.contentUpdate.updateType),
  };
  return commentsUpdate({ _id, threadId, text: action.text && comment.text, contentUpdate });
}

function revertLocalData(state: RootState, { type, updates }: ElementLocalDataAction) {
  const revertUpdate = ({ id, data }: (typeof updates)[number]) => ({
    id,
    data: mapValues(data, (_value, key) => getElementLocalData(state, { elementId: id })?.get(key)),
  });
  return { type, updates: updates.map(revertUpdate) };
}

function revertEditStart(state: RootState, action: ElementEditStartAction) {
  if (action.canUndo === false) return undefined;
  const editing = getCurrentlyEditingState(state);
  const id = editing.get('id');
  if (!id) return editingComplete(action.id);
  return startEditingElement({ id, editorId: editing.get('editorId'), editorKey: editing.get('editorKey') });
}

function revertNavigation(state: RootState) {
  const location = getRouteLocation(state);
  return location ? locationChanged({ ...location, action: 'PUSH', state: undefined }) : undefined;
}

const revertCellSelections = (state: RootState, { type, id }: CellSelectionsUpdateAction) => ({
  type,
  id,
  cellSelections: getCurrentCellSelections(state),
});

/**
 * The action that takes the given one back, from the states before and after it. Nothing for an action that cannot be
 * undone.
 */
export function createUndoAction(state: RootState, appAction: AppAction, stateAfter = state): Action | undefined {
  if (isCommentChange(appAction)) return revertCommentChange(state, appAction);
  const action = appAction as UndoableAction;
  switch (action.type) {
    case ELEMENT_CREATE:
      return revertCreate(action);
    case ELEMENT_DELETE:
      return revertDelete(state, action);
    case ELEMENT_UPDATE:
      return revertUpdate(getElements(state), action);
    case ELEMENT_MOVE_MULTI:
      return revertMoves(getElements(state), action);
    case ELEMENT_MOVE_AND_UPDATE:
      return revertMoveAndUpdate(getElements(state), action);
    case ELEMENT_SET_TYPE:
      return revertSetType(getElements(state), action, getElements(stateAfter));
    case ELEMENT_CONVERT_TO_CLONE:
      return revertConvertToClone(getElements(state), action);
    case ELEMENT_LOCAL_DATA_SET:
      return revertLocalData(state, action);
    case LOCATION_CHANGE:
      return revertNavigation(state);
    case ELEMENTS_SELECTED:
      return deselectElements({ ids: action.ids });
    case ELEMENT_EDIT_START:
      return revertEditStart(state, action);
    case TABLE_ELEMENT_CELL_SELECTIONS_UPDATE:
      return revertCellSelections(state, action);
    default:
      return void (action satisfies UnreplayedAction | ElementConvertToCloneRevertAction);
  }
}
