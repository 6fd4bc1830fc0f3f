import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import {
  buildListLocation,
  getHighestScore,
  isElementOnCanvas,
  isLocationInList,
  isLocationInTrash,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isColumn, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getIsCopyDrag } from '../../utils/dnd/modifierKeys/modifierKeySelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { isRootListOpen } from '../../workspace/rootList/rootListSelector.ts';
import { createNewElement, deleteElement } from '../actions/elementCreateActions.ts';
import { reserveElementIds } from '../actions/elementIdActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { duplicateByCommand } from '../duplicate/elementDuplicateService.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { releaseElements, selectOnlyElements } from '../selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { createTaskInEmptyTaskLists } from '../taskList/taskCreationActions.ts';
import type { ElementDragItem, ElementDropResult } from './dndTypes.ts';
import { getChildElements } from './draggedElements.ts';
import { buildElementMovesArray, buildTaskListOntoTasksMovesArray } from './elementMoves.ts';

/** Where the elements of a drop go. */
export function getDropMoves(state: RootState, item: ElementDragItem, dropResult: ElementDropResult): ElementMove[] {
  const getChildren = (parentId?: string) => getChildElements(state, parentId);
  if (dropResult.unwrapTaskLists) return buildTaskListOntoTasksMovesArray({ item, dropResult, getChildren });

  const highestScore = getHighestScore(getChildren(dropResult.location?.parentId).filter(isElementOnCanvas)) ?? 0;
  return buildElementMovesArray({ item, dropResult, highestScore, gridSize: getGridSize(state) });
}

export const isInClosedInbox = (state: RootState, location: ElementLocation) =>
  location.parentId === getCurrentBoardId(state) && isLocationInList(location) && !getIsInboxOpen(state);

/** Whether a place is out of sight. An element there must not be selected, or the next key would act on it. */
export function isOutOfSight(state: RootState, location: ElementLocation) {
  const parent = getElements(state).get(location.parentId);
  if (isColumn(parent)) return isLocationInList(location) && Boolean(getCollapsed(parent));
  if (location.parentId === getCurrentBoardId(state)) return isInClosedInbox(state, location);
  return isLocationInTrash(location) || (isBoard(parent) && !isRootListOpen(state, location.parentId));
}

/** Whether the elements stand together in a list, and are dropped right before, among or after themselves. */
function isDropOnOwnPlace(state: RootState, moves: ElementMove[]) {
  const [first] = moves;
  if (!first || !isLocationInList(first.location)) return false;

  const listIds = getElementChildIdsSorted()(state, { elementId: first.location.parentId });
  const start = listIds.indexOf(first.id);
  const index = first.location.position?.index ?? listIds.length;
  return index >= start && index <= start + moves.length && moves.every(({ id }, at) => listIds[start + at] === id);
}

const wrapInTaskList =
  ({ id, location }: ElementMove, transactionId: number): AppThunk<ElementMove> =>
  (dispatch) => {
    const listId = dispatch(createNewElement({ elementType: ElementType.TASK_LIST_TYPE, location, transactionId }));
    return { id, location: buildListLocation({ listId }) };
  };

/** Drops copies of the elements, which take over the selection. */
const dropCopies =
  (moves: ElementMove[], transactionId: number): AppThunk<string[]> =>
  (dispatch, getState) => {
    const copied = moves.filter(({ id }) => !isCommentThread(getElements(getState()).get(id)));
    const getNewId = dispatch(reserveElementIds(copied.length));
    const requests = copied.map(({ id, location }, order) => ({
      originalElementId: id,
      newElementId: getNewId(order),
      newElementLocation: location,
    }));
    const copyIds = dispatch(duplicateByCommand(requests, transactionId));
    const selectedIds = getSelectedElementIdSet(getState());
    if (copied.some(({ id, location }) => selectedIds.has(id) && !isOutOfSight(getState(), location))) {
      dispatch(selectOnlyElements({ ids: copyIds, transactionId }));
    }
    return copyIds;
  };

/** Moves the dropped elements, or copies them while Alt is held, in one undo step. Answers the ids that landed. */
export const dropElements =
  (item: ElementDragItem, dropResult: ElementDropResult): AppThunk<string[]> =>
  (dispatch, getState) => {
    // A collaborator may have deleted some of the elements during the drag.
    const planned = getDropMoves(getState(), item, dropResult).filter(({ id }) => getElements(getState()).has(id));
    if (planned.length === 0) return [];

    const isCopy = getIsCopyDrag(getState());
    withAnalytics(({ events }) => events.dropped({ element: item.element, location: dropResult.location, isCopy }));

    const transactionId = getGestureTransactionId(getState());
    const moves = dropResult.wrapInTaskList
      ? planned.map((move) => dispatch(wrapInTaskList(move, transactionId)))
      : planned;

    if (isCopy && !isLocationInTrash(dropResult.location)) {
      return dispatch(dropCopies(moves, transactionId));
    }

    if (isDropOnOwnPlace(getState(), moves)) return [];

    const leaving = moves.filter(({ location }) => isOutOfSight(getState(), location));
    dispatch(releaseElements(leaving.map(({ id }) => id)));
    const formerParentIds = moves.map(({ id }) => getParentId(getElements(getState()).get(id)));
    dispatch(moveElements({ moves, transactionId }));

    const emptiedListIds = dropResult.unwrapTaskLists ? (dropResult.acceptedElementIds ?? []) : [];
    dispatch(releaseElements(emptiedListIds));
    for (const id of emptiedListIds) {
      if (getChildElements(getState(), id).length === 0) dispatch(deleteElement({ id, transactionId }));
    }
    dispatch(createTaskInEmptyTaskLists(formerParentIds, transactionId));
    return moves.map(({ id }) => id);
  };
