import { isEmptyObject, takeWhile, uniq } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { shallowEqual } from 'react-redux';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getCollapsed, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isColumn, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { redirectToBoard } from '../../routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID as transactionId } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getRootListIdAround } from '../../workspace/rootList/rootListSelector.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { setColumnCollapsed } from '../column/columnActions.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { fetchElements } from '../elementService.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { deselectElements, selectAllFree } from '../selection/selectionActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getParentBoardId } from '../selectors/elementTraversalSelector.ts';
import { getFilterFocusIds } from './elementFilterDataBuilder.ts';
import { getElementFilterData, getPlainElementFilter } from './elementFilterSelector.ts';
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

/** The ids in the address, when nothing on the board has one of them. */
function getLostIds(state: RootState) {
  const { ids, query } = getPlainElementFilter(state);
  return !query && isCurrentBoardFetched(state) && isEmptyObject(getElementFilterData(state)) ? ids : undefined;
}

/** What a mail or a notification names may have been moved to another board since. */
const followMoved =
  (ids: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(fetchElements({ elementIds: ids, force: true, loadAncestors: true }));
    const state = getState();
    // The quick notes and the archive are lists beside the board, and no boards to open.
    const movedIds = ids.filter((id) => !getRootListIdAround(state, getElements(state).get(id)));
    const boardId = movedIds.map((id) => getParentBoardId(state, id)).find(Boolean);
    if (!boardId || getLostIds(state) !== ids) return;
    dispatch(redirectToBoard({ boardId, query: { [ROUTE_QUERY_KEYS.FILTER_IDS]: ids.join() } }));
  };

/** Selects the elements that the filter names and brings them into view, once: after that the user scrolls freely. */
export function ElementFilterFocusedManager() {
  const store = useAppStore();
  const focusIds = useAppSelector(getFocusIds, shallowEqual);
  const isBoardShown = useAppSelector(isCurrentBoardFetched);
  const lostIds = useAppSelector(getLostIds);
  const focusedBefore = useRef<readonly string[]>([]);

  // Nobody is led after what is moved away before their eyes.
  useEffect(() => {
    if (!lostIds || lostIds.some((id) => focusedBefore.current.includes(id))) return;
    store.dispatch(followMoved(lostIds)).catch(ignoreFetchFailure);
  }, [store, lostIds]);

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
