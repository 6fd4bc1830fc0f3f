import { compact } from 'es-toolkit';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLike, ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getOutermostIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isElementInTrashSection, isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementIds, getParentId, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { difference, translate } from '#common/maths/geometry/point.ts';
import { getBoundingRect, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getCanvasElementRect } from '../../canvas/layout/canvasElementRects.ts';
import { getCanvasElementBoxes, getElementBox } from '../../canvas/layout/elementBoxes.ts';
import { revealOnceDrawn, stayBesideElement } from '../../canvas/scroll/revealOnCanvas.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { createAndEditElement, updateSelectedElements } from '../../element/actions/elementEditActions.ts';
import { reserveElementIds } from '../../element/actions/elementIdActions.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { createElementBelow, getLocationNextTo } from '../../element/actions/elementNeighbourActions.ts';
import { buildStackingMoves } from '../../element/actions/elementStacking.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { duplicateByCommand } from '../../element/duplicate/elementDuplicateService.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { getSelectedElements, getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { releaseBoardInView, selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { findFreeCorner } from '../clipboard/pastePlacement.ts';
import { getFocusPermissions, getPermissionsAround } from '../rootList/rootListSelector.ts';

// In grid units.
const LARGE_NUDGE = 5;
const GAP_BESIDE = 2;
const COPY_OFFSET = { x: 2, y: 2 };
/** The names of two tiles side by side are wider than their pictures. */
const GAP_BETWEEN_TILES = { x: 6, y: 2 };

const ARROW_DIRECTIONS: Record<string, Point> = {
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
};

export const getEditableSelection = (state: RootState) =>
  getSelectedElements(state)
    .toArray()
    .filter((element) => !isElementInTrashSection(element))
    .filter((element) => validateElementTypeEditPermission(getPermissionsAround(state, element), element));

const getMovableSelection = (state: RootState) => getEditableSelection(state).filter((element) => !isLocked(element));

export const deleteSelectedElements = (): AppThunk => (dispatch, getState) => {
  const currentBoardId = getCurrentBoardId(getState());
  const elementIds = getElementIds(getMovableSelection(getState()));
  if (!currentBoardId || elementIds.length === 0) return;
  dispatch(stayBesideElement(elementIds[0]));
  dispatch(moveElementsToTrash({ currentBoardId, elementIds }));
};

/** The board in view may be selected in a list beside it. Only a menu moves it to the trash. */
export const deleteByKey = (): AppThunk => (dispatch, getState) => {
  dispatch(releaseBoardInView(getCurrentBoardId(getState())));
  dispatch(deleteSelectedElements());
};

/** A key that is held down is one gesture. */
let nudgeTransactionId: number | undefined;

/** With nothing to move, the key is left to scroll the board. */
export const handleArrowKey =
  (event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const direction = ARROW_DIRECTIONS[event.key];
    const elements = getMovableSelection(state).filter(isElementOnCanvas);
    if (!direction || elements.length === 0) return;
    event.preventDefault();

    const distance = event.shiftKey ? LARGE_NUDGE : 1;
    const offset = { x: direction.x * distance, y: direction.y * distance };
    const moves = elements.flatMap((element) => {
      const [id, location] = [getElementId(element), getLocationNextTo(state, element, offset)];
      return id && location ? { id, location } : [];
    });
    if (!event.repeat) nudgeTransactionId = getGestureTransactionId(state);
    dispatch(moveElements({ moves, transactionId: nudgeTransactionId }));
    dispatch(revealOnceDrawn(moves.map(({ id }) => id)));
  };

/** How far to the right of itself, or below, a group finds room again, in whole grid units. */
function findRoom(
  state: RootState,
  group: Rect,
  axis: 'x' | 'y',
  end = axis === 'x' ? group.right : group.bottom,
): Point {
  const offset = { x: 0, y: 0, [axis]: Math.ceil(end - group[axis]) + GAP_BETWEEN_TILES[axis] };
  const place = asRect({ ...translate(offset, group), width: group.width, height: group.height });
  const covered = getCanvasElementBoxes(state).filter((box) => !box.isLine && isOverlapping(box, place));
  if (covered.length === 0) return offset;
  return findRoom(state, group, axis, Math.max(...covered.map((box) => (axis === 'x' ? box.right : box.bottom))));
}

/** The copy of a tile stands right beside it, or else wherever is nearer: at the end of the row or of the column. */
function findRoomForTiles(state: RootState, group: Rect): Point {
  const [beside, below] = [findRoom(state, group, 'x'), findRoom(state, group, 'y')];
  const isNextToIt = beside.x <= Math.ceil(group.width) + GAP_BETWEEN_TILES.x;
  return isNextToIt || beside.x <= below.y ? beside : below;
}

/** How far from the elements their copies go. Over a tile a copy would hide the name. */
export function getCopyOffset(state: RootState, elements: ImQVElement[]): Point {
  const boxes = elements.filter(isElementOnCanvas).map(getElementBox);
  if (boxes.some(({ element }) => isIconViewLike(element))) return findRoomForTiles(state, getBoundingRect(boxes));
  if (boxes.length === 0) return COPY_OFFSET;
  const corner = { x: boxes[0].left, y: boxes[0].top };
  return difference(corner, findFreeCorner(state, translate(COPY_OFFSET, corner)));
}

/** The copies take the selection over. */
export const duplicateSelectedElements = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const selected = getEditableSelection(state).sort(canvasElementSorter);
  const offset = getCopyOffset(state, selected);
  const outermostIds = new Set(getOutermostIds(getElements(state), new Set(getElementIds(selected))));
  const planned = selected.flatMap((element) => {
    const originalElementId = getElementId(element);
    const newElementLocation = getLocationNextTo(state, element, offset);
    const isCopied = originalElementId && outermostIds.has(originalElementId);
    return isCopied && newElementLocation ? { originalElementId, newElementLocation } : [];
  });
  if (planned.length === 0) return;

  const getReservedId = dispatch(reserveElementIds(planned.length));
  // Copies are made from the back, so that one in a list does not shift the places that are yet to be filled.
  const requests = planned
    .map((request, order) => ({ ...request, newElementId: getReservedId(order) }))
    .sort((a, b) => (b.newElementLocation.position?.index ?? 0) - (a.newElementLocation.position?.index ?? 0));
  const transactionId = getGestureTransactionId(state);

  const ids = dispatch(duplicateByCommand(requests, transactionId));
  if (ids.length === 0) return;
  dispatch(selectOnlyElements({ ids, transactionId }));
  // Beside a wide group they may lie out of view.
  dispatch(revealOnceDrawn(ids));
};

export const restackSelectedElements =
  (forward: boolean): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const selected = getEditableSelection(state).filter(isElementOnCanvas);
    const boardId = getParentId(selected[0]);
    if (!boardId) return;

    const children = (elementGraphSelector(state)[boardId] ?? []).map((id) => getElements(state).get(id));
    const getRect = (element: ElementLike) => getCanvasElementRect(state, getElementId(element) ?? '');
    const moves = buildStackingMoves(forward, selected, compact(children).filter(isElementOnCanvas), getRect);
    dispatch(moveElements({ moves }));
  };

/** Locks all selected elements, unless all of them are locked. */
export const toggleSelectedElementsLock = (): AppThunk => (dispatch, getState) => {
  const selectedElements = getEditableSelection(getState()).filter(isElementOnCanvas);
  dispatch(updateSelectedElements({ selectedElements, changes: { locked: !selectedElements.every(isLocked) } }));
};

export const createNoteBelowSelection = (): AppThunk => (dispatch, getState) => {
  const elementId = getSingleSelectedElementId(getState());
  if (!elementId || !canWrite(getFocusPermissions(getState()))) return;
  dispatch(createElementBelow({ elementId, creationSource: ElementCreationSource.CMD_ENTER }));
};

/** In a list there is no beside, so the note goes below. */
export const createNoteBesideSelection = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const [element] = getEditableSelection(state);
  if (!element || !getSingleSelectedElementId(state) || !canWrite(getFocusPermissions(state))) return;

  const { left, right } = getElementBox(element);
  const location = getLocationNextTo(state, element, { x: Math.round(right - left) + GAP_BESIDE, y: 0 });
  if (!location) return;
  dispatch(finishCurrentEditing());
  dispatch(createAndEditElement({ elementType: ElementType.CARD_TYPE, location }));
};
