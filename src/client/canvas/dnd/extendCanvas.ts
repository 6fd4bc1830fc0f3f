import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import { MAXIMUM_POSITION_VALUE, MINIMUM_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { equals, getPoint } from '#common/maths/geometry/point.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { EXTEND_OPERATION } from '../../element/dnd/dndConstants.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getGestureTransactionId, getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { canvasZoomScaleSelector, getCanvasZoom } from '../store/canvasSelector.ts';
import { makeRoomForScroll } from '../store/canvasSizeActions.ts';
import { getScroll, getVisibleCanvasWindowRectInGridUnits } from '../utils/canvasCoordinates.ts';

/** On screen. Large, so that the store hears of a scroll a few times a second at most. */
const EXTENSION_PX = 300;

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
  (dispatch) => {
    dispatch(extendEnd(viewport, direction));
    dispatch(extendStart(boardId, direction));
  };
