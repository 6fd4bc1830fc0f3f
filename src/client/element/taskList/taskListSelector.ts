/*
 * Answers where a to-do stands in its list, and what follows from that for selection, dragging and
 * the indent tools. A list is a tree of elements, which getTaskRows flattens into rows with a
 * depth. The actions and the toolbar both find a to-do through getTaskPosition, so they judge by
 * the same rows.
 */
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getContentField, getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import {
  DELETE_TASKS_SUGGESTION_DISMISSED_PROPERTY,
  TITLE_SUGGESTION_ACK_PROPERTY,
} from '#common/taskLists/taskListConstants.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import { getIndentParent, getTaskRows } from '#common/taskLists/taskRows.ts';
import { createDeepSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { getSingleSelectedElementId, isSelectionAdditive } from '../selection/selectedElementsSelector.ts';
import { elementGraphSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';

export const getTitleSuggestionAck = (list: MaybeElement) => !!getContentField(list, TITLE_SUGGESTION_ACK_PROPERTY);
export const getDeleteTasksSuggestionDismissed = (list: MaybeElement) =>
  !!getContentField(list, DELETE_TASKS_SUGGESTION_DISMISSED_PROPERTY);

/**
 * Builds the rows anew at each call, which suits actions. makeTaskRowsSelector is for callers that
 * need a stable array.
 */
export const getRowsUnder = (state: RootState, rootId: string) =>
  getTaskRows(getElements(state), elementGraphSelector(state), rootId);

/** The rows of a list. The array stays the same until a to-do comes, goes or changes its place. */
export const makeTaskRowsSelector = () =>
  createDeepSelector(getElements, elementGraphSelector, (_state: RootState, rootId: string) => rootId, getTaskRows);

/** A to-do among the rows of its list. */
export function getTaskPosition(state: RootState, taskId: string) {
  const listId = getTaskListAncestorId(getElements(state), taskId);
  const rows = listId ? getRowsUnder(state, listId) : [];
  // An id that is not among the rows gives -1, hence no row and an undefined position. The id of
  // the list itself ends the same way, and goToNextTask relies on it to start from the title.
  const at = rows.findIndex(({ id }) => id === taskId);
  const row = rows[at];
  // The neighbours are those on screen, whatever their depth: in "a -b c", b has a before it and c
  // after it. At either end the neighbour is undefined.
  return listId && row ? { listId, rows, row, previous: rows[at - 1], next: rows[at + 1] } : undefined;
}

export function isOnlyParentTaskListSelected(state: RootState, taskId: string) {
  const listId = getTaskListAncestorId(getElements(state), taskId);
  return !!listId && getSingleSelectedElementId(state) === listId && !isSelectionAdditive(state);
}

/**
 * The search starts at the parent, so the to-do's own id is not what is looked for.
 */
export function isInDraggedTask(state: RootState, task: MaybeElement) {
  const draggedIds = getDraggedIds(state);
  if (draggedIds.isEmpty()) return false;
  const branch = getBranchElements(getElements(state), getParentId(task));
  return branch.some((element) => isTask(element) && draggedIds.includes(getElementId(element) ?? ''));
}

const getEditedPosition = (state: RootState) => getTaskPosition(state, getCurrentlyEditingId(state) ?? '');

/**
 * Asks getIndentParent just as indentTask does, so the tool is enabled exactly when the action
 * would move something.
 */
export function isIndentTaskToolDisabledSelector(state: RootState) {
  const position = getEditedPosition(state);
  return !position || !getIndentParent(position.rows, position.row);
}

/**
 * Both a missing position and depth 0 disable the tool, as a top-level to-do has nothing to come
 * out of.
 */
export const isUnindentTaskToolDisabledSelector = (state: RootState) => !getEditedPosition(state)?.row.depth;
