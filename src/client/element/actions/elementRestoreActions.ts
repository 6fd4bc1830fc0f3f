import type { ElementLocation, ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements, getNearestBoardId, isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import {
  buildListLocation,
  getBoardIdFromTrashId,
  isElementInTrashSection,
  isElementOnCanvas,
  isLocationOnCanvas,
} from '#common/elements/utils/elementLocationUtils.ts';
import {
  getAcl,
  getContent,
  getElementId,
  getElementType,
  getModifiedTime,
  getParentId,
  getPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { type ElementBox, getElementBox } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserRootBoardId } from '../../user/currentUserSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { getPasteLocations, takesPlace } from '../../workspace/clipboard/pastePlacement.ts';
import { canManageBoard } from '../../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { areBoardContentsHeld } from '../board/boardSelector.ts';
import { fetchBoard } from '../board/boardService.ts';
import { getChildElements } from '../dnd/draggedElements.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { moveElements } from './elementMoveActions.ts';
import { unlessRefused } from './RefusedEditError.ts';

/** The overlap in grid units that is no obstacle: the size of what has not been drawn yet is an estimate. */
const TOLERATED_OVERLAP = 1;

const covers = (box: ElementBox, other: ElementBox) =>
  Math.min(box.right, other.right) - Math.max(box.left, other.left) > TOLERATED_OVERLAP &&
  Math.min(box.bottom, other.bottom) - Math.max(box.top, other.top) > TOLERATED_OVERLAP;

const getTrashBoardId = (element: MaybeElement) => getBoardIdFromTrashId(getParentId(element) ?? '');

const mayPutInto = (state: RootState, element: ImQVElement, elementId: string) =>
  validateElementTypeSavePermission(getElementPermissions(state, { elementId }), element);

/** The element with which the given one lies in the trash, when the user may take it out. */
export function getRestorableId(state: RootState, id: string) {
  const element = getBranchElements(getElements(state), id).find(isElementInTrashSection);
  const trashedId = getElementId(element);
  const userId = getCurrentUserId(state);
  // What others have thrown away is for the editors by name: those of the place, or of the very board. Without a name, it was
  // thrown away here.
  const isOpen =
    (getPosition(element)?.addedBy ?? userId) === userId ||
    canManageBoard(state, getParentId(element)) ||
    canSave(getAcl(element)?.[userId ?? '']);
  const isAllowed =
    isOpen &&
    element &&
    trashedId &&
    [trashedId, getTrashBoardId(element)].every((each) => mayPutInto(state, element, each));
  return isAllowed ? trashedId : undefined;
}

/** The nearest place from there down that nobody has taken since. Elements that were there before share it. */
function findClearPlace(state: RootState, element: ImQVElement, place: ElementLocation): ElementLocation {
  const { addedDate = 0 } = getPosition(element) ?? {};
  const box = getElementBox(element.set('location', place));
  const bottoms = getChildElements(state, place.parentId)
    .filter((each) => isElementOnCanvas(each) && takesPlace(each) && (getModifiedTime(each) ?? 0) > addedDate)
    .map(getElementBox)
    .filter((other) => covers(box, other))
    .map(({ bottom }) => bottom);
  if (bottoms.length === 0) return place;
  const y = Math.ceil(Math.max(...bottoms)) + 1;
  return findClearPlace(state, element, { ...place, position: { ...place.position, y } });
}

/** Its place, as long as that is on the board on which it was thrown away; else the end of that board's list. */
function getPlaceOnBoard(state: RootState, element: ImQVElement) {
  const place = getPosition(element)?.formerPlace;
  const boardId = getTrashBoardId(element);
  const isElsewhere =
    place &&
    getElements(state).has(place.parentId) &&
    getNearestBoardId(getElements(state), place.parentId) !== boardId;
  return isElsewhere ? buildListLocation({ listId: boardId }) : place;
}

function getFormerPlace(state: RootState, element: ImQVElement) {
  const place = getPlaceOnBoard(state, element);
  const elements = getElements(state);
  const isOpen =
    place &&
    elements.has(place.parentId) &&
    !isElementInTrash(elements, place.parentId) &&
    mayPutInto(state, element, place.parentId);
  if (!isOpen) return undefined;
  return isLocationOnCanvas(place) && takesPlace(element) ? findClearPlace(state, element, place) : place;
}

/**
 * Puts a trashed element back where it was. Where that is gone, it goes into the middle of the view, or on a board that
 * cannot be edited to the user's home. Answers the board on which it lies again.
 */
export const restoreElement =
  (id: string, transactionId?: number): AppThunk<Promise<string | undefined>> =>
  async (dispatch, getState) => {
    const boardId = getTrashBoardId(getElements(getState()).get(id));
    if (boardId && !areBoardContentsHeld(getState(), boardId)) {
      await dispatch(fetchBoard({ boardId })).catch(ignoreFetchFailure);
    }

    const state = getState();
    const element = getElements(state).get(id);
    const elementType = getElementType(element);
    if (!element || !elementType || !isElementInTrashSection(element)) return undefined;

    const formerPlace = getFormerPlace(state, element);
    const [place] = formerPlace
      ? []
      : dispatch(getPasteLocations({ elements: [{ elementType, content: getContent(element) }] }));
    const homeId = getCurrentUserRootBoardId(state);
    const location = formerPlace ?? place ?? (homeId ? buildListLocation({ listId: homeId }) : undefined);
    if (!location) return undefined;

    const isMoved = unlessRefused(() => {
      dispatch(moveElements({ moves: [{ id, location }], transactionId }));
      return true;
    });
    if (!isMoved) return undefined;
    return formerPlace ? boardId : place ? (getCurrentBoardId(state) ?? undefined) : homeId;
  };
