import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import { getCanvasOrigin } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { roundUpVals } from '#common/maths/geometry/geometryUtils.ts';
import { difference, reverseScale } from '#common/maths/geometry/point.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getCanvasContentRect } from '../layout/canvasElementRects.ts';
import { EMPTY_CANVAS_SIZE } from '../utils/canvasConstants.ts';
import { calculateNextCanvasSize, getMinimumCanvasDocumentSize } from '../utils/canvasSizeUtils.ts';
import { ZOOM_MODES } from '../zoom/zoomConstants.ts';
import { calculateRenderedScrollAreaSize } from '../zoom/zoomScrollAreaSizeUtils.ts';
import { resetCanvasZoomState, setCanvasInitialSize, setCanvasSize } from './canvasActions.ts';
import { getCanvasSizePojo } from './canvasSizeSelector.ts';
import { canvasZoomModeSelector, canvasZoomScaleSelector, getCanvasZoom } from './canvasZoomSelector.ts';
import { getScrollAreaSizeAsObject } from './scrollAreaSizeSelector.ts';

const getSizeForContent = (state: RootState, atLeast: Size) =>
  calculateNextCanvasSize(
    atLeast,
    getCanvasContentRect(state),
    getGridSize(state),
    canvasZoomScaleSelector(state),
    getPlatformDetailsSelector(state),
  );

/** At full size and above, the scroll area follows the canvas and needs no size of its own. */
const hasOwnScrollAreaSize = (state: RootState) =>
  canvasZoomScaleSelector(state) < 1 || canvasZoomModeSelector(state) === ZOOM_MODES.ZOOM_TO_FIT;

function getGrownScrollAreaSize(state: RootState, canvasSize: Size, atLeast?: Size) {
  if (!hasOwnScrollAreaSize(state)) return undefined;

  const savedScrollAreaSize = getScrollAreaSizeAsObject(state);
  const needed = calculateRenderedScrollAreaSize({
    canvasSize,
    canvasElementsBoundingRect: getCanvasContentRect(state),
    zoom: getCanvasZoom(state),
    zoomMode: null,
    savedScrollAreaSize,
  });
  const size = getMinimumCanvasDocumentSize(needed, atLeast);
  return shallowEqual(size, savedScrollAreaSize) ? undefined : size;
}

/** Makes the canvas hold its content, and at least the given sizes. It never shrinks while a board is shown. */
export const growCanvas =
  (atLeast: { canvasSize?: Size; scrollAreaSize?: Size } = {}): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const current = getCanvasSizePojo(state);
    const canvasSize = getSizeForContent(state, getMinimumCanvasDocumentSize(current, atLeast.canvasSize));
    const scrollAreaSize = getGrownScrollAreaSize(state, canvasSize, atLeast.scrollAreaSize);
    if (scrollAreaSize || !shallowEqual(canvasSize, current)) dispatch(setCanvasSize({ canvasSize, scrollAreaSize }));
  };

/**
 * Has the board begin elsewhere. The service keeps the room that others have made meanwhile. Whoever may only comment sends
 * none: the service then makes it for the comment.
 */
export const moveCanvasOrigin =
  (id: string, canvasOrigin: Point | null, transactionId?: number): AppThunk =>
  (dispatch, getState) => {
    const expected = { changes: { canvasOrigin: getCanvasOrigin(getElements(getState()).get(id)) ?? null } };
    const updateType = ElementUpdateType.CANVAS_ORIGIN;
    const sync = canSave(getElementPermissions(getState(), { elementId: id }));
    const stepId = sync ? transactionId : IGNORE_UNDO_REDO_TRANSACTION_ID;
    dispatch(updateElement({ id, changes: { canvasOrigin }, expected, updateType, transactionId: stepId, sync }));
  };

/** Grows the canvas until the viewport can be scrolled to the given place. */
export const makeRoomForScroll =
  (scroll: Point, viewportSize: Size): AppThunk =>
  (dispatch, getState) => {
    const { scale, translation } = getCanvasZoom(getState());
    // An axis that is not scrolled needs nothing, and must not get a scroll bar for the other one's sake.
    const x = scroll.x > 0 ? scroll.x + viewportSize.width : 0;
    const y = scroll.y > 0 ? scroll.y + viewportSize.height : 0;
    const onDocument = reverseScale(scale, difference(translation, { x, y }));
    dispatch(
      growCanvas({
        canvasSize: roundUpVals({ width: onDocument.x, height: onDocument.y }),
        scrollAreaSize: roundUpVals({ width: x, height: y }),
      }),
    );
  };

/** A board opens unzoomed, on a canvas that fits its own content. */
export const initialiseCanvas =
  (boardId: string): AppThunk =>
  (dispatch, getState) => {
    dispatch(resetCanvasZoomState());
    dispatch(setCanvasInitialSize({ boardId, canvasOrigin: getCurrentBoardCanvasOrigin(getState()) }));
    dispatch(setCanvasSize({ canvasSize: getSizeForContent(getState(), EMPTY_CANVAS_SIZE) }));
  };
