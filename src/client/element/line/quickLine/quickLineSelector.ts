import type { RootState } from '#client/store/storeTypes.ts';
import { isDraggingSelector } from '#client/utils/dnd/draggingSelector.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColumn } from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { isCurrentlyEditing } from '../../editing/currentlyEditingSelector.ts';
import { isCurrentlyResizingElement } from '../../resizing/resizingSelector.ts';
import { getSingleSelectedElementId } from '../../selection/selectedElementsSelector.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { canBeJoined } from '../utils/canBeJoined.ts';

/** The element that shows the quick line handle: the one selected, on a canvas or in a column, and at rest. */
export function getQuickLineElementId(state: RootState) {
  const id = getSingleSelectedElementId(state);
  if (!id || isCurrentlyEditing(state) || isDraggingSelector(state) || isCurrentlyResizingElement(state))
    return undefined;

  const element = getElements(state).get(id);
  const isPlaced = isElementOnCanvas(element) || isColumn(getElements(state).get(getParentId(element) ?? ''));
  return isPlaced && canBeJoined(element) && canWrite(getCurrentBoardPermissions(state)) ? id : undefined;
}
