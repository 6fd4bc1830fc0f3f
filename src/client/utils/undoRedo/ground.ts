// What this window holds, and where others are at work in it, as the rules for an undo ask for it.
import { compact } from 'es-toolkit';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { getElementPathIds, isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getLinkTo, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Ground } from '#common/elements/utils/undoRules.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import { getThreadComments } from '../../element/comment/store/commentsSelector.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getIdsUsedByOthers } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

/** What others are at work on, with the originals of synced copies, and all that this lies in. */
export const getPlacesInUse = (state: RootState): ReadonlySet<string> => {
  const elements = getElements(state);
  const usedIds = getIdsUsedByOthers(state).flatMap((id) => compact([id, getLinkTo(elements.get(id))]));
  return new Set(usedIds.flatMap((id) => getElementPathIds(elements, id)));
};

/** Of to-dos, only the list is selected. */
export const isAmong = (placesInUse: ReadonlySet<string>, elements: ImQVElementMap, id: string) =>
  placesInUse.has(getTaskListAncestorId(elements, id) ?? id);

/** Whether somebody else may be writing in the element, or in what lies in it. */
export const isInUse = (state: RootState, id: string) => isAmong(getPlacesInUse(state), getElements(state), id);

/** What this window holds, as the rules for an undo ask for it. */
export function createGround(state: RootState): Ground {
  const elements = getElements(state);
  return {
    get: (id) => elements.get(id),
    getChildren: (id) =>
      (elementGraphSelector(state)[id] ?? []).flatMap((childId) => {
        const child = elements.get(childId);
        return child && getParentId(child) === id ? child : [];
      }),
    getComments: (threadId) => getThreadComments(state, { threadId }),
    getPath: (id) => getElementPathIds(elements, id),
    isRemoved: (id) => isElementInTrash(elements, id),
  };
}
