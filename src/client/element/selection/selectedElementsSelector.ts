import { List } from 'immutable';
import type { ImQVElement, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getRenderedAliasElement } from '../alias/renderedAlias.ts';
import { getRenderedCloneElement } from '../clone/renderedClone.ts';
import { getElement, getElements } from '../selectors/elementSelector.ts';

const getSelection = (state: RootState) => state.get('app').get('selection');

export const getSelectedElementIds = (state: RootState) => getSelection(state).get('ids');
export const getSelectedElementsCount = (state: RootState) => getSelectedElementIds(state).size;
export const isSelectionAdditive = (state: RootState) => getSelection(state).get('isAdditive');
export const isSelectionOffered = (state: RootState) => getSelection(state).get('isOffered');
export const getCurrentCellSelections = (state: RootState) =>
  getSelection(state).get('meta').get('currentCellSelections');
const getRangeAnchors = (state: RootState) => getSelection(state).get('rangeAnchors');
export const getParentIdRangeAnchor = (state: RootState, { id }: { id: string }) => getRangeAnchors(state).get(id);

const idSets = new WeakMap<List<string>, ReadonlySet<string>>();

/** The selection as a set, so that each element on a board can look itself up without a walk through the list. */
export function getSelectedElementIdSet(state: RootState): ReadonlySet<string> {
  const ids = getSelectedElementIds(state);
  const idSet = idSets.get(ids) ?? new Set(ids);
  idSets.set(ids, idSet);
  return idSet;
}

/** The id of the selected element; nothing unless there is exactly one. */
export const getSingleSelectedElementId = (state: RootState) =>
  getSelectedElementsCount(state) === 1 ? getSelectedElementIds(state).first() : undefined;

/** Somebody else may have deleted a selected element, so ids without a record are left out. */
const getRecords = (ids: Iterable<string>, elements: ImQVElementMap) =>
  List([...ids].flatMap((id) => elements.get(id) ?? []));

const renderAlias = (element: ImQVElement, elements: ImQVElementMap) =>
  isAlias(element) ? getRenderedAliasElement(element, getElement(elements, getLinkTo(element))) : element;

const renderClone = (element: ImQVElement, elements: ImQVElementMap) =>
  isClone(element) ? getRenderedCloneElement(element, getElement(elements, getLinkTo(element))) : element;

export const getRenderedElements = (ids: Iterable<string>, elements: ImQVElementMap) =>
  getRecords(ids, elements).map((element) => renderClone(renderAlias(element, elements), elements));

export const getSelectedElements = createShallowSelector(getSelectedElementIds, getElements, (ids, elements) =>
  getRecords(ids, elements).map((element) => renderAlias(element, elements)),
);

export const getSelectedRenderedElements = createShallowSelector(
  getSelectedElementIds,
  getElements,
  getRenderedElements,
);
