import { type MouseEvent, useEffect, useRef } from 'react';
import { difference, getPoint, scale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOriginPx } from '../../element/selectors/currentBoardSelector.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { DOUBLE_CLICK_MS } from '../../utils/dom/yieldToDoubleClick.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { canvasUnscale } from '../store/canvasActions.ts';
import { getCanvasElementsBoundingRectThunk } from '../store/canvasBoundingRectActions.ts';
import { clientPointToCanvasPoint } from '../utils/canvasCoordinates.ts';
import { NO_TRANSLATION, ZOOM_MODES } from '../zoom/zoomConstants.ts';
import type { ZoomController } from '../zoom/zoomController.ts';
import { zoomControllerSingleton } from '../zoom/zoomControllerSingleton.ts';
import type { Picture } from '../zoom/zoomPicture.ts';
import { getOverviewPicture, getReturnCanvasScrollOnClick, type OverviewLayout } from './canvasScaleUtils.ts';
import './CanvasOverview.scss';

const getLayout =
  (controller: ZoomController): AppThunk<OverviewLayout> =>
  (dispatch, getState) => ({
    elementBoundingRect: dispatch(getCanvasElementsBoundingRectThunk(controller.viewport, controller.getZoom())),
    viewport: controller.getSize(),
    gridSize: getGridSize(getState()),
    isInboxOpen: getIsInboxOpen(getState()),
  });

/** Answers a getter for the picture as it is now, which stays true if somebody moves the origin meanwhile. */
function rememberPicture(getState: () => RootState, picture: Picture) {
  const origin = getCurrentBoardCanvasOriginPx(getState());
  return (): Picture => {
    const shift = scale(picture.scale, difference(origin, getCurrentBoardCanvasOriginPx(getState())));
    return { ...picture, corner: translate(shift, picture.corner) };
  };
}

/** The second half of a double click falls on the board, where it would start a note or open what lies there. */
function swallowDoubleClick() {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('dblclick', swallow, true);
  setTimeout(() => window.removeEventListener('dblclick', swallow, true), DOUBLE_CLICK_MS);
}

/** Shows the whole board while it is mounted. A click goes to the clicked place; any other way out goes back. */
export function CanvasOverview({ boardId }: { boardId: string }) {
  const { dispatch, getState } = useAppStore();
  const chosenPicture = useRef<Picture>(null);
  useEscapeLayer(true, () => dispatch(canvasUnscale()));

  useEffect(() => {
    const controller = zoomControllerSingleton.current;
    const layout = controller && dispatch(getLayout(controller));
    if (!controller || !layout?.elementBoundingRect.width) return void dispatch(canvasUnscale());

    controller.finish();
    const getPictureBefore = rememberPicture(getState, controller.getPicture());
    controller.glideTo(getOverviewPicture(layout), ZOOM_MODES.ZOOM_TO_FIT);
    return () => {
      const isStillShown = zoomControllerSingleton.current === controller && getCurrentBoardId(getState()) === boardId;
      if (isStillShown) controller.glideTo(chosenPicture.current ?? getPictureBefore());
    };
  }, [boardId, dispatch, getState]);

  function handleClick({ clientX, clientY, detail }: MouseEvent) {
    const controller = zoomControllerSingleton.current;
    // A click by the keyboard has the `detail` 0, and names no place.
    if (controller && detail > 0) {
      const point = clientPointToCanvasPoint(controller.viewport, getPoint(clientX, clientY), controller.getZoom());
      const returnCanvasScroll = getReturnCanvasScrollOnClick(point, dispatch(getLayout(controller)));
      chosenPicture.current = { scale: 1, corner: difference(returnCanvasScroll, NO_TRANSLATION) };
      swallowDoubleClick();
    }
    dispatch(canvasUnscale());
  }

  return <button type="button" className="CanvasOverview" aria-label="Leave the overview" onClick={handleClick} />;
}
