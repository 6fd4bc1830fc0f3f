import { uniq } from 'es-toolkit';
import { getAllAncestorIds } from '#common/dataStructures/treeUtils.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId as getRecordId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getMany } from '#common/utils/getMany.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { elementGraphSelector, parentIdMapSelector } from './elementGraphSelector.ts';
import { getElements } from './elementSelector.ts';

/** A view names its element by id or hands over the record. */
export type ElementProps = { elementId?: string | null; element?: MaybeElement };

export const getElementId = (_state: RootState, { elementId, element }: ElementProps) =>
  elementId || getRecordId(element);

/** The ids of the ancestors, the nearest first. */
export const getElementAncestorIdsSelector = () =>
  createShallowSelector(parentIdMapSelector, getElementId, (parentIdMap, id) =>
    id ? getAllAncestorIds(parentIdMap, id) : [],
  );

/** The ancestors, nearest first, and then the element itself. */
export const getBranchElementIdsSelector = () =>
  createShallowSelector(getElementAncestorIdsSelector(), getElementId, (ancestorIds, id) =>
    id ? [...ancestorIds, id] : ancestorIds,
  );

export const getBranchElementsSelector = () =>
  createShallowSelector(getBranchElementIdsSelector(), getElements, (ids, elements) => getMany(ids, elements));

/** The board on which the element is shown, as far as that is loaded. */
export const getParentBoardId = (state: RootState, elementId: string) =>
  getRecordId(getBranchElements(getElements(state), elementId).find((element, depth) => depth > 0 && isBoard(element)));

export const getElementChildrenIdsThunk =
  (elementIds: readonly string[]): AppThunk<string[]> =>
  (_dispatch, getState) => {
    const elementGraph = elementGraphSelector(getState());
    return uniq(elementIds).flatMap((id) => elementGraph[id] ?? []);
  };
