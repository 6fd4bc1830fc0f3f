import { buildListLocation, isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { moveElements } from '../element/actions/elementMoveActions.ts';
import { canMoveElement } from '../element/dnd/draggedElements.ts';
import { handleRangeSelectElement, handleSingleSelectElement } from '../element/selection/elementSelectionActions.ts';
import {
  getParentIdRangeAnchor,
  getSelectedElementIdSet,
  getSelectedElements,
} from '../element/selection/selectedElementsSelector.ts';
import { getFreeIds, selectAllFree } from '../element/selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../element/selectors/elementChildrenSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { getDomElementId } from '../utils/dom/domUtil.ts';
import { getFocusPermissions } from '../workspace/rootList/rootListSelector.ts';

const getListIds = getElementChildIdsSorted();

/** The list that holds all of the selection, if one does. */
export function getSelectionListId(state: RootState) {
  const selected = getSelectedElements(state);
  const listId = getParentId(selected.first());
  return selected.every((element) => isElementInList(element) && getParentId(element) === listId) ? listId : undefined;
}

function readListSelection(state: RootState) {
  const listId = getSelectionListId(state);
  if (!listId) return undefined;

  const ids = getListIds(state, { elementId: listId });
  const selected = getSelectedElementIdSet(state);
  const isSelected = (id: string) => selected.has(id);
  const [first, last] = [ids.findIndex(isSelected), ids.findLastIndex(isSelected)];
  return { listId, ids, selectedIds: ids.filter(isSelected), first, last };
}

export const selectAllInList =
  (listId: string | null | undefined): AppThunk =>
  (dispatch, getState) =>
    dispatch(selectAllFree(getListIds(getState(), { elementId: listId })));

/** Scrolls to an element once the page shows what has just been dispatched. */
function revealElement(id = '') {
  globalThis.requestAnimationFrame?.(() =>
    document.getElementById(getDomElementId(id))?.scrollIntoView({ block: 'nearest' }),
  );
}

/** Up and Down select the next free element. With Shift they move that end of the range at which it did not start. */
export const stepListSelection =
  ({ key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>): AppThunk =>
  (dispatch, getState) => {
    const selection = readListSelection(getState());
    if (!selection) return;

    const { listId, ids, first, last } = selection;
    const isUp = key === 'ArrowUp';
    const startedAtBottom = getParentIdRangeAnchor(getState(), { id: listId }) === ids[last];
    const from = (shiftKey ? startedAtBottom : isUp) ? first : last;
    const ahead = isUp ? ids.slice(0, from).reverse() : ids.slice(from + 1);
    const id = getFreeIds(getState(), ahead)[0] ?? ids[from];
    if (!id) return;

    dispatch(shiftKey ? handleRangeSelectElement(id) : handleSingleSelectElement(id));
    revealElement(id);
  };

/** Moves the selection, as one block, past its neighbour above or below. */
export const moveListSelection =
  ({ key }: Pick<KeyboardEvent, 'key'>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const selection = readListSelection(state);
    const permissions = getFocusPermissions(state);
    if (!selection || !getSelectedElements(state).every((element) => canMoveElement(element, permissions))) return;

    const { listId, ids, selectedIds, first, last } = selection;
    const isUp = key === 'ArrowUp';
    const index = isUp ? first - 1 : last + 2;
    if (index < 0 || index > ids.length) return;

    dispatch(
      moveElements({ moves: selectedIds.map((id) => ({ id, location: buildListLocation({ listId, index }) })) }),
    );
    revealElement(selectedIds.at(isUp ? 0 : -1));
  };
