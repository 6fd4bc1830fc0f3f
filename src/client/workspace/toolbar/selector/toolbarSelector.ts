import { List } from 'immutable';
import { getCurrentlyEditingId } from '#client/element/editing/currentlyEditingSelector.ts';
import { getRenderedElements, getSelectedElementIds } from '#client/element/selection/selectedElementsSelector.ts';
import { elementGraphSelector } from '#client/element/selectors/elementGraphSelector.ts';
import { getElement, getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

export const editedOrSelectedElementIdsSelector = createShallowSelector(
  getCurrentlyEditingId,
  getSelectedElementIds,
  (editedId, selectedIds) => (editedId ? List([editedId]) : selectedIds),
);

export const editedOrSelectedElementsSelector = createShallowSelector(
  editedOrSelectedElementIdsSelector,
  getElements,
  getRenderedElements,
);

/** Empty unless exactly one element is edited or selected. */
export const selectedChildElementsSelector = createShallowSelector(
  editedOrSelectedElementIdsSelector,
  elementGraphSelector,
  getElements,
  (ids, elementGraph, elements): List<ImQVElement> => {
    const parentId = ids.size === 1 ? ids.first() : undefined;
    const childIds = (parentId && elementGraph[parentId]) || [];
    return List(childIds.flatMap((id) => elements.get(id) ?? []));
  },
);

export function getParentTaskList(state: RootState, task: ImQVElement): ImQVElement | undefined {
  const parent = getElement(getElements(state), getParentId(task));
  if (parent && isTask(parent)) return getParentTaskList(state, parent);
  return isTaskList(parent) ? parent : undefined;
}
