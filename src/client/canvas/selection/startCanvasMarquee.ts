import { difference, getPoint, reverseScale, scale, translate } from '#common/maths/geometry/point.ts';
import { reverseTranslate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { changeSelectionTo } from '../../element/selection/selectionActions.ts';
import { getEventSelectionMode } from '../../element/selection/selectionUtils.ts';
import { getCurrentBoardCanvasOriginPx } from '../../element/selectors/currentBoardSelector.ts';
import { type CanvasNodes, isOnEmptyCanvas } from '../canvasNodes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '../utils/canvasCoordinates.ts';
import { zoomState } from '../zoom/zoomStateSingleton.ts';
import { getCanvasMarqueeHits } from './marqueeHitTests.ts';
import { getMarqueeSelection, getSelectionMarqueeDimensions, type MarqueeStart } from './selectionMarqueeUtils.ts';
import { trackMarquee } from './trackMarquee.ts';

/** Returns the function that ends the marquee before the button is released. */
export function startCanvasMarquee(
  { viewport, scrollArea }: CanvasNodes,
  { press, store, setActive, draw }: MarqueeStart,
) {
  if (!isOnEmptyCanvas(press)) return undefined;

  const pressState = store.getState();
  const mode = getEventSelectionMode(press);
  const selectedBefore = getSelectedElementIdSet(pressState);
  // On the board's plane, so that it keeps its place through a scroll, a zoom and a shift of the origin.
  const anchor = translate(
    getCurrentBoardCanvasOriginPx(pressState),
    clientPointToCanvasPoint(viewport, getPoint(press.clientX, press.clientY), getCanvasZoom(pressState)),
  );

  return trackMarquee({
    press,
    viewport,
    onStart: () => setActive(true),
    onEnd: () => setActive(false),
    onMove(pointer) {
      if (zoomState.getIsZooming()) return;
      const state = store.getState();
      const zoom = getCanvasZoom(state);
      const anchorOnDocument = difference(getCurrentBoardCanvasOriginPx(state), anchor);
      const rect = getSelectionMarqueeDimensions(
        translate(zoom.translation, scale(zoom.scale, anchorOnDocument)),
        difference(scrollArea.getBoundingClientRect(), pointer),
      );
      const onDocument = reverseScale(zoom.scale, reverseTranslate(zoom.translation, rect));
      const hitIds = getCanvasMarqueeHits(state, viewport, onDocument);

      draw(rect);
      store.dispatch(changeSelectionTo(getMarqueeSelection(mode, selectedBefore, hitIds)));
    },
  });
}
