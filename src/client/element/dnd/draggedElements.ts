import { compact, uniq } from 'es-toolkit';
import { getChildIds } from '#common/dataStructures/graphUtils.ts';
import type { ElementLike, ImQVElement } from '#common/elements/elementModel.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementIds, getParentId, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { doesElementConnectTwoElements, getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { elementGraphSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';

const lookUp = (state: RootState, ids: Iterable<string>) =>
  compact(Array.from(ids, (id) => getElements(state).get(id)));

export const getChildElements = (state: RootState, parentId = '') =>
  lookUp(state, getChildIds(elementGraphSelector(state), parentId));

/** The other lines of the board that run between these elements, or between what they hold. */
export function getLinesBetween(state: RootState, ids: ReadonlySet<string>) {
  const withContents = { has: (id: string) => getElementPathIds(getElements(state), id).some((each) => ids.has(each)) };
  const siblings = getChildElements(state, getCurrentBoardId(state) ?? undefined);
  return siblings.filter((element) => doesElementConnectTwoElements(withContents, element));
}

export const canMoveElement = (element: ElementLike, permissions: PermissionValue) =>
  !isLocked(element) && validateElementTypeEditPermission(permissions, element);

type Grab = { grabbedElement: ImQVElement; permissions: PermissionValue };

/** What a drag of this element carries, back to front; nothing when the element itself may not move. */
export const getDraggedElementsThunk =
  ({ grabbedElement, permissions }: Grab): AppThunk<ImQVElement[]> =>
  (_dispatch, getState) => {
    const state = getState();
    const mayMove = (element: ImQVElement) => canMoveElement(element, permissions);
    if (!mayMove(grabbedElement)) return [];

    const selectedIds = getSelectedElementIdSet(state);
    const chosen = selectedIds.has(getElementId(grabbedElement) ?? '')
      ? lookUp(state, selectedIds).filter(mayMove).sort(canvasElementSorter)
      : [grabbedElement];

    const chosenIds = new Set(getElementIds(chosen));
    // A child goes where its parent goes.
    const topLevel = chosen.filter((element) => !chosenIds.has(getParentId(element) ?? ''));
    return [...topLevel, ...getLinesBetween(state, chosenIds)];
  };

/** The elements that follow a drag of nothing but lines, since those run between them. */
export function getLineEnds(state: RootState, draggedElements: ImQVElement[], permissions: PermissionValue) {
  if (!draggedElements.every(isLine)) return [];
  const selectedIds = getSelectedElementIdSet(state);
  const endIds = uniq(getConnectingElementIds(draggedElements)).filter((id) => !selectedIds.has(id));
  return lookUp(state, endIds).filter((element) => isElementOnCanvas(element) && canMoveElement(element, permissions));
}
