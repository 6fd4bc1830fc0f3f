import { BoardSection, InboxState } from '#common/boards/boardConstants.ts';
import { COLUMN_DEFAULT_TITLE } from '#common/columns/columnConstants.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementContent, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation, isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getElementIds,
  getParentId,
  getTitle,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { sortBy2dPosition } from '#common/elements/utils/elementSortUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { analyticsEvent } from '../../analytics/analyticsGateway.ts';
import { forceMeasureAllCanvasElements } from '../../components/measurementsStore/forceMeasurementsActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { createAndEditElement, editElement } from '../actions/elementEditActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { setElementType, updateElement } from '../actions/elementUpdateActions.ts';
import { initializeBoard } from '../board/boardTitleActions.ts';
import { canMoveElement, getChildElements } from '../dnd/draggedElements.ts';
import { getSelectedElements } from '../selection/selectedElementsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { fitsInColumn } from './columnDropTarget.ts';

/** Collapses or expands a column. Without `sync` only this user's view changes, and there is nothing to undo. */
export const setColumnCollapsed =
  ({ id, collapsed, sync }: { id: string; collapsed: boolean; sync: boolean }): AppThunk =>
  (dispatch) => {
    // The neighbours are shifted by the boxes that are measured here.
    dispatch(forceMeasureAllCanvasElements());
    const transactionId = sync ? undefined : IGNORE_UNDO_REDO_TRANSACTION_ID;
    dispatch(updateElement({ id, changes: { collapsed }, sync, transactionId }));
  };

type NewColumn = {
  location: ElementLocation;
  content?: ElementContent;
  childIdArray: readonly string[];
  sync?: boolean;
  transactionId?: number;
};

/** Creates a column in one undo step. It takes over the selection, with its title ready to be typed. */
const createColumnWithChildren =
  ({
    childIdArray,
    transactionId = getNewTransactionId(),
    ...column
  }: NewColumn): AppThunk<{ columnElementId: string; transactionId: number }> =>
  (dispatch) => {
    const elementType = ElementType.COLUMN_TYPE;
    const creationSource = ElementCreationSource.GROUPING;
    const listId = dispatch(
      createAndEditElement({ ...column, elementType, creationSource, edit: false, transactionId }),
    );
    const moves = childIdArray.map((id) => ({ id, location: buildListLocation({ listId }) }));
    dispatch(moveElements({ moves, sync: column.sync, transactionId }));

    analyticsEvent('created-column-cmd-drop');
    // Editing starts after whatever asked for the column has given the focus back.
    setTimeout(() => dispatch(editElement({ id: listId, transactionId })));
    return { columnElementId: listId, transactionId };
  };

/** What of the selection goes into a column: nothing that lies in a list, and no column. */
export function getGroupableSelection(state: RootState) {
  const permissions = getCurrentBoardPermissions(state);
  return getSelectedElements(state)
    .toArray()
    .filter((element) => isElementOnCanvas(element) && fitsInColumn(element) && canMoveElement(element, permissions));
}

/** Puts the selection into a column where its topmost element stood. What cannot go into a column stays where it is. */
export const groupSelectionInColumn = (): AppThunk => (dispatch, getState) => {
  const children = getGroupableSelection(getState()).sort(sortBy2dPosition);

  const [first] = children;
  const parentId = getParentId(first);
  if (!parentId || !canWrite(getCurrentBoardPermissions(getState()))) return;

  const position = { x: getXPosition(first), y: getYPosition(first) };
  const location = { parentId, section: BoardSection.CANVAS, position };
  dispatch(createColumnWithChildren({ location, childIdArray: getElementIds(children) }));
};

type Conversion = { elementId: string; transactionId?: number };

/** Makes a board of a column. The children keep their places, which makes them the new board's unsorted elements. */
export const convertColumnToBoard =
  ({ elementId: id, transactionId = getNewTransactionId() }: Conversion): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const column = getElements(getState()).get(id);
    if (!column) return;

    const inbox = getChildElements(getState(), id).length > 0 ? InboxState.OPEN : InboxState.CLOSED;
    dispatch(setElementType({ id, elementType: ElementType.BOARD_TYPE, changes: { inbox }, transactionId }));
    await dispatch(initializeBoard({ id, title: getTitle(column) || COLUMN_DEFAULT_TITLE, transactionId }));
  };
