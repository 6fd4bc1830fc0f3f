import { compact, uniq } from 'es-toolkit';
import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { createNewElement } from '../actions/elementCreateActions.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { getChildElements } from '../dnd/draggedElements.ts';
import { handleSingleSelectElement } from '../selection/elementSelectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';

const { TASK_TYPE, TASK_LIST_TYPE } = ElementType;

type NewTaskList = {
  location: ElementLocation;
  edit?: boolean;
  creationSource?: ElementCreationSource;
  taskContent?: ElementContent;
};

/** Makes a list with one to-do, in one undo step. At a place inside a list only the to-do is made. */
export const createNewTaskList =
  ({ location, edit = true, creationSource, taskContent: content }: NewTaskList): AppThunk =>
  (dispatch, getState) => {
    const options = { creationSource, transactionId: getGestureTransactionId(getState()) };
    const outerListId = getTaskListAncestorId(getElements(getState()), location.parentId);
    const listId = outerListId ?? dispatch(createNewElement({ elementType: TASK_LIST_TYPE, location, ...options }));
    const taskLocation = outerListId ? location : buildListLocation({ listId });
    const id = dispatch(createNewElement({ elementType: TASK_TYPE, location: taskLocation, content, ...options }));
    if (!edit) return;

    dispatch(handleSingleSelectElement(listId, options.transactionId));
    dispatch(editElement({ id, transactionId: options.transactionId }));
  };

/**
 * Gives an empty to-do to each list that has lost its last one, among the former parents of moved elements. The to-do
 * is selected, which means its list: no to-do is selected by itself.
 */
export const createTaskInEmptyTaskLists =
  (parentIds: (string | undefined)[], transactionId: number): AppThunk =>
  (dispatch, getState) => {
    for (const listId of uniq(compact(parentIds))) {
      const elements = getElements(getState());
      if (!isTaskList(elements.get(listId)) || isElementInTrash(elements, listId)) continue;
      if (getChildElements(getState(), listId).some(isTask)) continue;
      dispatch(createNewElement({ elementType: TASK_TYPE, location: buildListLocation({ listId }), transactionId }));
      dispatch(handleSingleSelectElement(listId, transactionId));
    }
  };
