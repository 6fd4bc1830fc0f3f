import { createBatchAction } from '#common/actions/batchActions.ts';
import { MINIMUM_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, equals, getPoint, scale } from '#common/maths/geometry/point.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { MeasurementsStore } from '../../components/measurementsStore/configureMeasurementsStore.ts';
import { measurementsSet } from '../../components/measurementsStore/measurementsActions.ts';
import { syncedMeasurements } from '../../components/measurementsStore/syncedMeasurements.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { AppMiddleware, AppThunk, RootState, ThunkArg } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { WORKSPACE_SECTIONS } from '../../workspace/workspaceConstants.ts';
import type { CanvasSizeError } from '../CanvasSizeError.ts';
import { getCanvasContentArea } from '../layout/elementBoxes.ts';
import { getCurrentBoardInitialCanvasOrigin } from '../store/canvasInitialStateSelector.ts';
import { growCanvas, moveCanvasOrigin } from '../store/canvasSizeActions.ts';
import { getCanvasSizePojo } from '../store/canvasSizeSelector.ts';
import { type CanvasPlacement, findCanvasSizeError, getOwnCanvasPlacements } from './canvasBounds.ts';

const showRefusal = ({ code, message, friendlyMessage, tip, details }: CanvasSizeError) =>
  openErrorNotice({ errorNoticeId: code, data: { error: { code, message, friendlyMessage, tip, details } } });

/** Space is never given back: whoever looks at it would see the board jump. */
function getOriginForContent(state: RootState): Point {
  const origin = getCurrentBoardCanvasOrigin(state);
  const initial = getCurrentBoardInitialCanvasOrigin(state) ?? origin;
  const content = getCanvasContentArea(state);
  if (!content) return origin;

  const getLowest = (...values: number[]) => Math.max(MINIMUM_CANVAS_ORIGIN, Math.floor(Math.min(...values)));
  return getPoint(getLowest(origin.x, initial.x, content.left), getLowest(origin.y, initial.y, content.top));
}

/** The origin changes in the placement's own transaction, so that one undo takes back both. */
const growAfterPlacement =
  ({ boardId, transactionId }: Pick<CanvasPlacement, 'boardId' | 'transactionId'>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const canvasOrigin = getOriginForContent(state);
    const shift = scale(getGridSize(state), difference(canvasOrigin, getCurrentBoardCanvasOrigin(state)));
    if (shift.x || shift.y) dispatch(moveCanvasOrigin(boardId, canvasOrigin, transactionId));

    const { width, height } = getCanvasSizePojo(state);
    dispatch(growCanvas({ canvasSize: { width: width + shift.x, height: height + shift.y } }));
  };

/** Whether something lies to the left of the board's beginning, or above it. */
function isContentCutOff(state: RootState) {
  const [content, origin] = [getCanvasContentArea(state), getCurrentBoardCanvasOrigin(state)];
  return !!content && (content.left < origin.x || content.top < origin.y);
}

/** Measurements count from the origin, so they follow it at once, before the elements are drawn again. */
function followOrigin(before: RootState, after: RootState, measurementsStore: MeasurementsStore) {
  if (getCurrentBoardId(before) !== getCurrentBoardId(after)) return;
  const [from, to] = [getCurrentBoardCanvasOrigin(before), getCurrentBoardCanvasOrigin(after)];
  if (equals(from, to)) return;

  const shiftRect = translate(scale(getGridSize(after), difference(to, from)));
  const actions = Object.values(syncedMeasurements).flatMap((box) =>
    box?.workspaceSection === WORKSPACE_SECTIONS.CANVAS
      ? measurementsSet(box.id, { ...box, ...shiftRect(box), rects: box.rects.map((rect) => shiftRect(rect)) })
      : [],
  );
  if (actions.length > 0) measurementsStore.dispatch(createBatchAction({ actions }));
}

/**
 * Refuses this user's creates and moves beyond the limits of a canvas, and makes room for the others.
 * It stands behind the undo middleware, which has given the action its transaction by then.
 */
export const createCanvasMiddleware =
  ({ measurementsStore }: ThunkArg = {}): AppMiddleware =>
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const placements = getOwnCanvasPlacements(action);
    const refusal = findCanvasSizeError(placements);
    if (refusal) {
      dispatch(showRefusal(refusal));
      // The refusal is thrown, so that the caller does not go on to select or edit what was never placed.
      throw refusal;
    }

    const before = getState();
    const result = next(action);
    if (measurementsStore) followOrigin(before, getState(), measurementsStore);

    const boardId = getCurrentBoardId(getState());
    const placement = placements.find((each) => each.boardId === boardId);
    if (placement) dispatch(growAfterPlacement(placement));
    // An undo takes back the room that its step has made, though others may have put something there since.
    else if (boardId && !action.remote && (action.isUndo || action.isRedo) && isContentCutOff(getState()))
      dispatch(growAfterPlacement({ boardId, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    return result;
  };
