import { isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { getParentIdRangeAnchor, getSelectedElementIdSet } from './selectedElementsSelector.ts';
import {
  deselectElements,
  getFreeIds,
  selectElements,
  selectOnlyElements,
  toggleElementsSelection,
} from './selectionActions.ts';
import { SelectionMode } from './selectionUtils.ts';

function getListId(state: RootState, elementId: string) {
  const element = getElementByIdSelector(state, { elementId });
  return isElementInList(element) ? getParentId(element) : undefined;
}

function getAnchors(state: RootState, id: string) {
  const listId = getListId(state, id);
  return listId ? { [listId]: id } : undefined;
}

export const handleSingleSelectElement =
  (id: string, transactionId?: number): AppThunk =>
  (dispatch, getState) =>
    dispatch(selectOnlyElements({ ids: [id], rangeAnchors: getAnchors(getState(), id), transactionId }));

export const handleMultiSelectElement =
  (id: string, transactionId?: number): AppThunk =>
  (dispatch, getState) =>
    dispatch(toggleElementsSelection({ ids: [id], rangeAnchors: getAnchors(getState(), id), transactionId }));

/** The range up to the element. Nothing outside a list, or in one without its anchor and a selected element. */
function findRange(state: RootState, id: string) {
  const listId = getListId(state, id);
  if (!listId) return undefined;

  const listIds = getElementChildIdsSorted()(state, { elementId: listId });
  const recorded = getParentIdRangeAnchor(state, { id: listId });
  const selected = getSelectedElementIdSet(state);
  const anchor = listIds.find((each) => each === recorded) ?? listIds.find((each) => selected.has(each));
  if (!anchor) return undefined;

  const ends = [listIds.indexOf(anchor), listIds.indexOf(id)];
  const rangeIds = new Set(listIds.slice(Math.min(...ends), Math.max(...ends) + 1));
  return {
    leaving: listIds.filter((each) => selected.has(each) && !rangeIds.has(each)),
    joining: getFreeIds(state, [...rangeIds]).filter((each) => !selected.has(each)),
  };
}

export const handleRangeSelectElement =
  (id: string, transactionId?: number): AppThunk =>
  (dispatch, getState) => {
    const range = findRange(getState(), id);
    if (!range) return dispatch(handleMultiSelectElement(id, transactionId));

    if (range.leaving.length > 0) dispatch(deselectElements({ ids: range.leaving, transactionId }));
    if (range.joining.length > 0) dispatch(selectElements({ ids: range.joining, transactionId }));
  };

const SELECT_BY_MODE = {
  [SelectionMode.SINGLE]: handleSingleSelectElement,
  [SelectionMode.MULTIPLE]: handleMultiSelectElement,
  [SelectionMode.RANGE]: handleRangeSelectElement,
};

export const handleSelectionModeSelectElement = (id: string, mode: SelectionMode, transactionId?: number) =>
  SELECT_BY_MODE[mode](id, transactionId);
