import { compact } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { getChildElementsFromGraph } from '#common/elements/utils/elementGraphUtils.ts';
import { getElementId as getRecordId } from '#common/elements/utils/elementPropertyUtils.ts';
import { type ElementComparator, filterAndSortElementsInSection } from '#common/elements/utils/elementSortUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { elementGraphSelector } from './elementGraphSelector.ts';
import { getElements } from './elementSelector.ts';
import { type ElementProps, getElementId } from './elementTraversalSelector.ts';

/** The view of a clone shows the children of its original. */
type ParentProps = ElementProps & { originalElementId?: string | null };

const getParentIdFromProps = (state: RootState, props: ParentProps) =>
  props.originalElementId || getElementId(state, props);

export const getElementChildren = () =>
  createShallowSelector(getElements, elementGraphSelector, getParentIdFromProps, (elements, elementGraph, parentId) =>
    getChildElementsFromGraph({ elements, elementGraph, parentId }),
  );

/** The children that stand in the element's list, by score unless another order is given. */
export const getElementChildrenSorted = (sortFn?: ElementComparator) =>
  createShallowSelector(getElementChildren(), (elements) =>
    filterAndSortElementsInSection({ elements, section: BoardSection.INBOX, sortFn }).toList(),
  );

export const getElementChildIdsSelector = () =>
  createShallowSelector(elementGraphSelector, getElementId, (elementGraph, id) => (id ? elementGraph[id] : undefined));

export const getElementChildIdsSorted = (sortFn?: ElementComparator) =>
  createShallowSelector(getElementChildrenSorted(sortFn), (children) => compact(children.toArray().map(getRecordId)));
