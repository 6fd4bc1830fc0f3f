import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementLocation, MaybeElement, QVElement } from '#common/elements/elementModel.ts';
import {
  buildListLocation,
  isElementOnCanvas,
  isLocationOnCanvas,
} from '#common/elements/utils/elementLocationUtils.ts';
import {
  getCollapsed,
  getParentId,
  getPosition,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAnnotation, isColumn, isImage, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, round, scale, translate } from '#common/maths/geometry/point.ts';
import { containsRect, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getDefaultCanvasElementSize } from '../../canvas/layout/defaultElementSize.ts';
import { getCanvasElementBoxes } from '../../canvas/layout/elementBoxes.ts';
import { getVisibleCanvasWindowRectInGridUnitsThunk } from '../../canvas/utils/canvasCoordinates.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { fitsInColumn } from '../../element/column/columnDropTarget.ts';
import { fitsInList } from '../../element/dnd/boardDropResults.ts';
import {
  getSelectedElementIdSet,
  getSingleSelectedElementId,
} from '../../element/selection/selectedElementsSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getIsWorkingInInbox } from '../../inbox/inboxSelector.ts';
import { getSelectionListId } from '../../list/listShortcutActions.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentBoardPermissions, getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getFocusedRootListId } from '../rootList/rootListSelector.ts';
import { PASTE_OFFSET_X, PASTE_OFFSET_Y } from './clipboardConstants.ts';
import { getClipboardCutIds } from './clipboardSelectors.ts';

type Pasted = Pick<QVElement, 'elementType' | 'location' | 'content'>;

type PasteRequest = {
  elements: readonly Pasted[];
  /** Where the elements that come from a canvas stood on it. */
  savedRect?: Rect;
  /** What they take together in grid units, where they are not to be stacked. */
  room?: Size;
  /** How many steps to the right and down the paste goes. */
  steps?: number;
  /** The place that the user has pointed at. */
  location?: ElementLocation;
};

/** In grid units. */
const STACK_GAP = 1;
const VIEW_MARGIN = 2;
/** Where a paste goes when the middle of the view is full: first to the right of it, then to the left. */
const SIDESTEPS = [0, 1, -1, 2, -2];
const PASTE_STEP = { x: PASTE_OFFSET_X, y: PASTE_OFFSET_Y };

/** An open column that is selected by itself. */
function getColumnInHand(state: RootState) {
  const id = getSingleSelectedElementId(state);
  const element = id ? getElements(state).get(id) : undefined;
  return isColumn(element) && !getCollapsed(element) ? id : undefined;
}

/** Comes along with what it joins, and only on a canvas. */
const isJoiningLine = (element: Pasted) => getConnectingElementIds([element]).length === 2;

/** The list in which the user is working, with the place below the selection. */
function getListInHand(state: RootState): ElementLocation | undefined {
  const listId =
    getColumnInHand(state) ??
    getSelectionListId(state) ??
    getFocusedRootListId(state) ??
    (getIsWorkingInInbox(state) && getCurrentBoardId(state));
  if (!listId) return undefined;

  const selected = getSelectedElementIdSet(state);
  const last = getElementChildIdsSorted()(state, { elementId: listId }).findLastIndex((id) => selected.has(id));
  return buildListLocation({ listId, index: last < 0 ? undefined : last + 1 });
}

function takesAll(state: RootState, { parentId }: ElementLocation, elements: readonly Pasted[]) {
  if (!canWrite(getElementPermissions(state, { elementId: parentId }))) return false;
  if (parentId === getCurrentBoardId(state) || parentId === getFocusedRootListId(state))
    return elements.every(fitsInList);
  return isColumn(getElements(state).get(parentId)) && elements.every(fitsInColumn);
}

/** Offsets from the group's corner. What comes from a canvas keeps its arrangement; the rest is stacked below that. */
function arrange(elements: readonly Pasted[], savedRect: Rect) {
  let { width, height } = savedRect;
  const offsets = elements.map((element): Point => {
    if (isElementOnCanvas(element))
      return { x: (getXPosition(element) ?? 0) - savedRect.x, y: (getYPosition(element) ?? 0) - savedRect.y };

    const size = getDefaultCanvasElementSize(element);
    const y = height && height + STACK_GAP;
    width = Math.max(width, size.width);
    height = y + Math.ceil(size.height);
    return { x: 0, y };
  });
  return { offsets, width, height };
}

/** Lines and annotations lie over other elements, and share their place with them. */
export const takesPlace = (element: MaybeElement) => !isLine(element) && !isAnnotation(element);

const getCovered = (state: RootState, group: Rect) =>
  getCanvasElementBoxes(state).filter(
    (box) => !box.isLine && isOverlapping(box, group) && !getClipboardCutIds(state).has(box.id),
  );

/**
 * Steps down past whatever the group would cover, as long as that leaves it in the view, if one is given. Annotations are
 * spared only there: one of them may reach across the whole board.
 */
function findClearPlace(state: RootState, group: Rect, view?: Rect): Point | undefined {
  const covered = getCovered(state, group).filter(({ element }) => view || takesPlace(element));
  if (covered.length === 0) return { x: group.x, y: group.y };

  const y = Math.ceil(Math.max(...covered.map(({ bottom }) => bottom))) + STACK_GAP;
  if (view && y + group.height > view.bottom) return undefined;
  return findClearPlace(state, asRect({ x: group.x, y, width: group.width, height: group.height }), view);
}

/** Whether none of them would cover anything. What lies wholly on a picture was placed there, as a pin on a plan. */
const areFree = (state: RootState, elements: readonly Pasted[], shift: Point, group: Size) =>
  elements.filter(takesPlace).every((element) => {
    // The size of a single one is known, those of several are estimates.
    const { width, height } = elements.length > 1 ? getDefaultCanvasElementSize(element) : group;
    const place = asRect({ ...translate(shift, getPosition(element)), width, height });
    return getCovered(state, place).every(
      (box) => isAnnotation(box.element) || (isImage(box.element) && containsRect(box, place)),
    );
  });

/** The saved place while that is in view and, on another board, free; else the middle of the view. */
const findCorner =
  (group: Rect, saved: readonly Pasted[], steps: number): AppThunk<Point> =>
  (dispatch, getState) => {
    const origin = getCurrentBoardCanvasOrigin(getState());
    const shown = dispatch(getVisibleCanvasWindowRectInGridUnitsThunk());
    const view = asRect({ ...translate(origin, shown), width: shown.width, height: shown.height });
    const shift = scale(steps, PASTE_STEP);
    const isInView = view.width === 0 || isOverlapping(view, group);
    const isHere = getParentId(saved[0]) === getCurrentBoardId(getState());
    const keepsPlace = isHere || areFree(getState(), saved, shift, group);
    if (saved.length > 0 && isInView && keepsPlace) return translate(shift, group);

    const x = view.x + Math.max(VIEW_MARGIN, (view.width - group.width) / 2);
    const y = view.y + Math.max(VIEW_MARGIN, (view.height - group.height) / 2);
    const middle = translate(shift, round({ x, y }));
    const { width, height } = group;
    const places = SIDESTEPS.map((step) =>
      asRect({ x: middle.x + step * (Math.ceil(width) + STACK_GAP), y: middle.y, width, height }),
    );
    for (const place of places) {
      const isInView = place.left >= view.left && place.right <= view.right;
      const corner = isInView && findClearPlace(getState(), place, view);
      if (corner) return corner;
    }
    // What is too high for any free place goes below all that, and the view follows.
    return findClearPlace(getState(), asRect({ ...middle, width, height })) ?? middle;
  };

/** A place at which a finger has pointed, moved to the left until what comes there fits on the narrow screen. */
export const keepOnScreen =
  (location: ElementLocation, width: number): AppThunk<ElementLocation> =>
  (dispatch, getState) => {
    const state = getState();
    const isInView = isLocationOnCanvas(location) && location.parentId === getCurrentBoardId(state);
    if (!isInView || !selectIsMobileAppMode(state)) return location;

    const shown = dispatch(getVisibleCanvasWindowRectInGridUnitsThunk());
    const left = getCurrentBoardCanvasOrigin(state).x + shown.x;
    const x = Math.min(Number(location.position?.x), Math.floor(left + shown.width - width));
    return { ...location, position: { ...location.position, x: Math.max(Math.ceil(left), x) } };
  };

/** Steps on until the point is near no element's corner: a copy must not hide one altogether. */
export function findFreeCorner(state: RootState, corner: Point, firstOffset = { x: 0, y: 0 }): Point {
  const { x, y } = translate(corner, firstOffset);
  const isTaken = getCanvasElementBoxes(state).some(
    ({ id, left, top }) =>
      Math.abs(left - x) < PASTE_OFFSET_X && Math.abs(top - y) < PASTE_OFFSET_Y && !getClipboardCutIds(state).has(id),
  );
  return isTaken ? findFreeCorner(state, translate(PASTE_STEP, corner), firstOffset) : corner;
}

/** One location for each of the elements; none where they would land on a board that may not be edited. */
export const getPasteLocations =
  ({ elements, savedRect = asRect(null), room, steps = 0, location }: PasteRequest): AppThunk<ElementLocation[]> =>
  (dispatch, getState) => {
    const state = getState();
    const parentId = getCurrentBoardId(state);
    if (!parentId) return [];

    const pointedAt = isLocationOnCanvas(location) ? location : undefined;
    const list = pointedAt ? undefined : (location ?? getListInHand(state));
    const listed = elements.filter((element) => !isJoiningLine(element));
    if (list && listed.length > 0 && takesAll(state, list, listed)) return elements.map(() => list);
    const permissions = getCurrentBoardPermissions(state);
    if (!elements.every((element) => validateElementTypeEditPermission(permissions, element))) return [];

    const { offsets, ...stack } = arrange(elements, savedRect);
    const { width, height } = room ?? stack;
    const group = asRect({ x: savedRect.x, y: savedRect.y, width, height });
    const corner = pointedAt
      ? asPoint(dispatch(keepOnScreen(pointedAt, width)).position ?? {})
      : findFreeCorner(state, dispatch(findCorner(group, elements.filter(isElementOnCanvas), steps)), offsets[0]);
    return offsets.map((offset) => ({ parentId, section: BoardSection.CANVAS, position: translate(corner, offset) }));
  };
