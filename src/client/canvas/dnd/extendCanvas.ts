import { isEqual } from 'es-toolkit';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { isElementOnCanvas, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  DEFAULT_CANVAS_ORIGIN,
  MAXIMUM_POSITION_VALUE,
  MINIMUM_CANVAS_ORIGIN,
} from '#common/elements/utils/elementPositionUtils.ts';
import {
  getCanvasOrigin,
  getParentId,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, equals, getPoint } from '#common/maths/geometry/point.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { EXTEND_OPERATION } from '../../element/dnd/dndConstants.ts';
import { getChildElements } from '../../element/dnd/draggedElements.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getGestureTransactionId, getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { getElementBox } from '../layout/elementBoxes.ts';
import { setCanvasSize } from '../store/canvasActions.ts';
import { growCanvas, makeRoomForScroll, moveCanvasOrigin } from '../store/canvasSizeActions.ts';
import { getCanvasSizePojo } from '../store/canvasSizeSelector.ts';
import { canvasZoomScaleSelector, getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { getScrollAreaSizeAsObject } from '../store/scrollAreaSizeSelector.ts';
import { getScroll, getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';

/** In pixels on screen. The step is large, so that the store hears of a scroll a few times a second at most. */
const EXTENSION_PX = 300;

/** The boards on which the running drag has made room, as they were before. */
const boardsBefore = new Map<string, { canvasOrigin?: Point | null; canvasSize: Size; scrollAreaSize?: Size }>();

/** The origin moves in the drag's own undo step, which the end of the drag closes. */
const moveOrigin =
  (id: string, canvasOrigin: Point | null | undefined): AppThunk =>
  (dispatch, getState) =>
    dispatch(moveCanvasOrigin(id, canvasOrigin ?? null, getGestureTransactionId(getState())));

const extendStart =
  (boardId: string, direction: Point): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const origin = getCurrentBoardCanvasOrigin(state);
    const units = Math.ceil(EXTENSION_PX / (getGridSize(state) * canvasZoomScaleSelector(state)));
    const move = (axis: 'x' | 'y') =>
      direction[axis] < 0 ? Math.max(MINIMUM_CANVAS_ORIGIN, origin[axis] - units) : origin[axis];
    const canvasOrigin = getPoint(move('x'), move('y'));
    if (equals(canvasOrigin, origin)) return;

    if (!getUndoOperation(state)) dispatch(startUndoOperation(EXTEND_OPERATION));
    dispatch(moveOrigin(boardId, canvasOrigin));
  };

const extendEnd =
  (viewport: HTMLElement, direction: Point): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const origin = getCurrentBoardCanvasOrigin(state);
    const view = getVisibleCanvasWindowRectInGridUnits(viewport, getGridSize(state), getCanvasZoom(state));
    const reach = (axis: 'x' | 'y', length: number) =>
      direction[axis] > 0 && origin[axis] + view[axis] + length < MAXIMUM_POSITION_VALUE
        ? getScroll(viewport)[axis] + EXTENSION_PX
        : 0;
    const scroll = getPoint(reach('x', view.width), reach('y', view.height));
    if (!scroll.x && !scroll.y) return;

    dispatch(makeRoomForScroll(scroll, { width: viewport.clientWidth, height: viewport.clientHeight }));
  };

/** Makes more canvas where a drag pushes against its end. Only the signs of the direction count. */
export const extendCanvas =
  (boardId: string, viewport: HTMLElement, direction: Point): AppThunk =>
  (dispatch, getState) => {
    if (!boardsBefore.has(boardId)) {
      const state = getState();
      boardsBefore.set(boardId, {
        canvasOrigin: getCanvasOrigin(getElements(state).get(boardId)),
        canvasSize: getCanvasSizePojo(state),
        scrollAreaSize: getScrollAreaSizeAsObject(state) ?? undefined,
      });
    }
    dispatch(extendEnd(viewport, direction));
    dispatch(extendStart(boardId, direction));
  };

/**
 * Makes sure of so many grid units above and on the left of an element, for what is drawn there. Nothing moves on the
 * screen. Answers whether room was missing.
 */
export const makeRoomBefore =
  (elementId: string, units: number): AppThunk<boolean> =>
  (dispatch, getState) => {
    const state = getState();
    const boardId = getCurrentBoardId(state);
    const element = getElements(state).get(elementId);
    if (!boardId || !isElementOnCanvas(element) || getParentId(element) !== boardId) return false;

    const origin = getCurrentBoardCanvasOrigin(state);
    const leave = (start: number, position = start) =>
      Math.max(MINIMUM_CANVAS_ORIGIN, Math.min(start, position - units));
    const canvasOrigin = getPoint(leave(origin.x, getXPosition(element)), leave(origin.y, getYPosition(element)));
    if (equals(canvasOrigin, origin)) return false;
    dispatch(moveCanvasOrigin(boardId, canvasOrigin, IGNORE_UNDO_REDO_TRANSACTION_ID));
    return true;
  };

/** Whether a dropped file or an element lies before the place at which a canvas began. */
function isRoomUsed(state: RootState, boardId: string, origin: Point, landing: ElementLocation | undefined) {
  const isInRoom = ({ x, y }: Point) => x < origin.x || y < origin.y;
  // What a dropped file becomes is not there yet.
  if (landing && isInRoom(asPoint(landing.position ?? {}))) return true;
  return getChildElements(state, boardId)
    .filter(isElementOnCanvas)
    .map(getElementBox)
    .some((box) => (box.freeEnds ?? [box]).some(({ left, top }) => isInRoom({ x: left, y: top })));
}

/** Ends the room-making of a drag. Room in which nothing lies goes again. */
export const settleCanvasExtension =
  (landing: ElementLocation | undefined): AppThunk =>
  (dispatch, getState) => {
    const boards = [...boardsBefore];
    boardsBefore.clear();
    for (const [id, { canvasOrigin, ...sizes }] of boards) {
      const state = getState();
      const landingHere = landing?.parentId === id && isLocationOnCanvas(landing) ? landing : undefined;
      const hasMoved = !isEqual(canvasOrigin, getCanvasOrigin(getElements(state).get(id)));
      if (hasMoved && !isRoomUsed(state, id, canvasOrigin ?? DEFAULT_CANVAS_ORIGIN, landingHere)) {
        dispatch(moveOrigin(id, canvasOrigin));
      }

      // The far end is no part of the board, so it may stay for as long as what was dropped there is looked at.
      if (landingHere || id !== getCurrentBoardId(state)) continue;
      dispatch(setCanvasSize(sizes));
      // The canvas grows again for what others may have put there meanwhile.
      dispatch(growCanvas());
    }
  };
