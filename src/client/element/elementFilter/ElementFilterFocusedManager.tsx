import { takeWhile, uniq } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { shallowEqual } from 'react-redux';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getCollapsed, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isColumn, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID as transactionId } from '../../utils/undoRedo/undoRedoConstants.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { setColumnCollapsed } from '../column/columnActions.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { deselectElements, selectAllFree } from '../selection/selectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getFilterFocusIds } from './elementFilterDataBuilder.ts';
import { getElementFilterData } from './elementFilterSelector.ts';
import { scrollToFocusedElements } from './scrollToFocusedElements.ts';

/** The elements in focus, without the open board itself, which the delete key would then throw away. */
const getFocusIds = (state: RootState) =>
  getFilterFocusIds(getElementFilterData(state)).filter((id) => id !== getCurrentBoardId(state));

/** The ids that can be selected: a to-do is selected with its list. */
const toSelectableIds = (state: RootState, ids: readonly string[]) =>
  uniq(ids.map((id) => getElementId(getBranchElements(getElements(state), id).find((each) => !isTask(each))) ?? id));

/** The columns of the open board that hide one of the elements. */
function getColumnsToExpand(state: RootState, ids: readonly string[]) {
  const getAround = (id: string) => getBranchElements(getElements(state), id).slice(1);
  return uniq(ids.flatMap((id) => takeWhile(getAround(id), (each) => !isBoard(each)))).filter(
    (each) => isColumn(each) && getCollapsed(each),
  );
}

/** Selects the elements in focus. Columns that hide some of them open for this user alone. */
export const selectFocused =
  (focusIds: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    for (const column of getColumnsToExpand(getState(), focusIds)) {
      dispatch(setColumnCollapsed({ id: getElementId(column) ?? '', collapsed: false, sync: false }));
    }
    dispatch(selectAllFree(toSelectableIds(getState(), focusIds), transactionId));
  };

/** Deselects the elements once the filter ends. One that the user edits or drags ends it, too, and stays selected. */
const releaseFocused =
  (focusIds: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    if (isCurrentlyEditing(state) || isDraggingSelector(state)) return;
    const ids = toSelectableIds(state, focusIds).filter((id) => getSelectedElementIdSet(state).has(id));
    if (ids.length > 0) dispatch(deselectElements({ ids, transactionId }));
  };

/** Selects the elements that the filter names and brings them into view, once: after that the user scrolls freely. */
export function ElementFilterFocusedManager() {
  const store = useAppStore();
  const focusIds = useAppSelector(getFocusIds, shallowEqual);
  const isBoardShown = useAppSelector(isCurrentBoardFetched);
  const focusedBefore = useRef<readonly string[]>([]);

  useEffect(() => {
    store.dispatch(focusIds.length > 0 ? selectFocused(focusIds) : releaseFocused(focusedBefore.current));
    focusedBefore.current = focusIds;
  }, [store, focusIds]);

  useEffect(() => {
    if (focusIds.length === 0 || !isBoardShown) return undefined;
    let stopScroll: (() => void) | undefined;
    // A canvas that has just opened has its size and its first scroll position by then.
    const frame = requestAnimationFrame(() => {
      stopScroll = scrollToFocusedElements(store.getState(), focusIds);
    });
    return () => {
      cancelAnimationFrame(frame);
      stopScroll?.();
    };
  }, [store, focusIds, isBoardShown]);

  return null;
}
