import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getParentId, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { getRemoteHolderId, isInOthersHands } from '../remoteActivity/remoteSelectedElementsSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getIsElementClipboardCutSelector } from '../workspace/clipboard/clipboardSelectors.ts';
import { getFocusedElementId } from '../workspace/presentation/presentationSelector.ts';
import { getElementActivity } from './activity/boardActivitySelector.ts';
import { getAttachedThreadIds } from './attachedComment/attachedCommentsSelector.ts';
import { getDuplicateOriginalIdSelector } from './duplicate/elementDuplicateSelector.ts';
import {
  getCurrentlyEditingEditorId,
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingElement,
  getCurrentlyEditingId,
  getEditTakerId,
} from './editing/currentlyEditingSelector.ts';
import { getCurrentElementFilterQuery, getIsElementFilteredOut } from './elementFilter/elementFilterSelector.ts';
import type { ElementInteractionState } from './elementViewTypes.ts';
import { getElementLocalData } from './local/elementLocalDataSelector.ts';
import { getLocalHidden } from './local/elementLocalDataUtils.ts';
import { getResizedElementId } from './resizing/resizingSelector.ts';
import { getSelectedElementIdSet, isSelectionAdditive } from './selection/selectedElementsSelector.ts';
import { getElementByIdSelector } from './selectors/elementSelector.ts';

export type ElementContainerState = ElementInteractionState & {
  element: ImQVElement;
  isHidden: boolean;
  isFilteredOut: boolean;
  /** Whether something about the element is new. Never for a board, whose tile has a badge of its own. */
  hasActivity: boolean;
  remoteHolderId?: string;
  attachedThreadIds?: string[];
};

type Props = {
  elementId: string;
  element?: ImQVElement;
  permissions?: PermissionValue;
  isFocusedForegroundElement?: boolean;
};

/** While an element is shown enlarged, only that copy is edited, and not the one on the board behind it. */
const isEdited = (state: RootState, { elementId, isFocusedForegroundElement = false }: Props) =>
  getCurrentlyEditingId(state) === elementId && isFocusedForegroundElement === Boolean(getFocusedElementId(state));

/** This runs for every drawn element after every action, so it only looks things up. Compare its results shallowly. */
export function getElementContainerState(state: RootState, props: Props): ElementContainerState | undefined {
  const element = props.element ?? getElementByIdSelector(state, props);
  if (!element || getIsElementClipboardCutSelector(state, props)) return undefined;

  const selectedIds = getSelectedElementIdSet(state);
  const isSelected = selectedIds.has(props.elementId);
  const isEditing = isEdited(state, props);
  const remoteHolderId = isSelected ? undefined : getRemoteHolderId(state, props.elementId);
  const shownHolderId = remoteHolderId ?? (isSelected ? undefined : getEditTakerId(state, props.elementId));
  const isFilteredOut = getIsElementFilteredOut(state, props);

  return {
    element,
    isSelected,
    isSingleSelected: isSelected && selectedIds.size === 1 && !isSelectionAdditive(state),
    isEditing,
    isEditingChild: getParentId(getCurrentlyEditingElement(state)) === props.elementId,
    isEditable: validateElementTypeEditPermission(props.permissions, element),
    isLocked: isLocked(element),
    remoteHolderId: shownHolderId,
    isRemotelySelected: !!shownHolderId,
    isRemotelyActive: !!remoteHolderId && isInOthersHands(state, props.elementId),
    isResizing: getResizedElementId(state) === props.elementId,
    isFreshCopy: !!getDuplicateOriginalIdSelector(state, props),
    isHidden: !!getLocalHidden(getElementLocalData(state, props)),
    isFilteredOut,
    attachedThreadIds: getAttachedThreadIds(state, props),
    hasActivity: !!getElementActivity(state, props) && !isBoard(element),
    filterQuery: isFilteredOut ? undefined : getCurrentElementFilterQuery(state),
    currentEditorId: (isEditing && getCurrentlyEditingEditorId(state)) || null,
    currentEditorKey: (isEditing && getCurrentlyEditingEditorKey(state)) || null,
  };
}
