import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { MAXIMUM_POSITION_VALUE, MINIMUM_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import { getParentId, getXPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { equals, getPoint } from '#common/maths/geometry/point.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { EXTEND_OPERATION } from '../../element/dnd/dndConstants.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { withdrawUpdates } from '../../utils/undoRedo/undoRedoActions.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getGestureTransactionId, getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { setCanvasSize } from '../store/canvasActions.ts';
import { growCanvas, makeRoomForScroll } from '../store/canvasSizeActions.ts';
import { getCanvasSizePojo } from '../store/canvasSizeSelector.ts';
import { canvasZoomScaleSelector, getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { getScrollAreaSizeAsObject } from '../store/scrollAreaSizeSelector.ts';
import { getScroll, getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';

/** In pixels on screen. The step is large, so that the store hears of a scroll a few times a second at most. */
const EXTENSION_PX = 300;

/** The sizes of the board in view, before the running drag first made room on it. */
let sizesBefore: { boardId: string; canvasSize: Size; scrollAreaSize?: Size } | undefined;

/** The origin moves in the drag's own undo step, which the end of the drag closes. */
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
    const transactionId = getGestureTransactionId(getState());
    const updateType = ElementUpdateType.CANVAS_ORIGIN;
    dispatch(updateElement({ id: boardId, changes: { canvasOrigin }, updateType, transactionId }));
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
    if (sizesBefore?.boardId !== boardId) {
      const state = getState();
      sizesBefore = {
        boardId,
        canvasSize: getCanvasSizePojo(state),
        scrollAreaSize: getScrollAreaSizeAsObject(state) ?? undefined,
      };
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
    const updateType = ElementUpdateType.CANVAS_ORIGIN;
    const transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID;
    dispatch(updateElement({ id: boardId, changes: { canvasOrigin }, updateType, transactionId }));
    return true;
  };

/** Ends the room-making of a drag. Room that it has made and not used goes again, and leaves no undo step. */
export const settleCanvasExtension =
  ({ isUsed }: { isUsed: boolean }): AppThunk =>
  (dispatch, getState) => {
    const sizes = sizesBefore;
    sizesBefore = undefined;
    if (isUsed) return;

    dispatch(withdrawUpdates(ElementUpdateType.CANVAS_ORIGIN));
    if (!sizes || sizes.boardId !== getCurrentBoardId(getState())) return;
    dispatch(setCanvasSize(sizes));
    // The canvas grows again for what others may have put there meanwhile.
    dispatch(growCanvas());
  };
