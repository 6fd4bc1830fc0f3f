import { difference, reverseScale, scale, translate } from '#common/maths/geometry/point.ts';
import { reverseTranslate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCurrentBoardCanvasOriginPx } from '../../element/selectors/currentBoardSelector.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { type CanvasNodes, isOnEmptyCanvas } from '../canvasNodes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '../utils/canvasCoordinates.ts';
import { zoomState } from '../zoom/zoomStateSingleton.ts';
import { getCanvasMarqueeHits } from './marqueeHitTests.ts';
import { getSelectionMarqueeDimensions, type MarqueeStart } from './selectionMarqueeUtils.ts';
import { trackMarquee } from './trackMarquee.ts';

/** Returns the function that ends the marquee before the button is released. */
export function startCanvasMarquee({ viewport, scrollArea }: CanvasNodes, start: MarqueeStart) {
  const { press, store } = start;
  if (!isOnEmptyCanvas(press)) return undefined;

  const pressState = store.getState();
  // The anchor is on the board's plane, where it keeps its place through a scroll, a zoom and a moved origin.
  const anchor = translate(
    getCurrentBoardCanvasOriginPx(pressState),
    clientPointToCanvasPoint(viewport, getClientPoint(press), getCanvasZoom(pressState)),
  );

  return trackMarquee({
    ...start,
    viewport,
    measure(pointer) {
      if (zoomState.getIsZooming()) return undefined;
      const state = store.getState();
      const zoom = getCanvasZoom(state);
      const anchorOnDocument = difference(getCurrentBoardCanvasOriginPx(state), anchor);
      const rect = getSelectionMarqueeDimensions(
        translate(zoom.translation, scale(zoom.scale, anchorOnDocument)),
        difference(scrollArea.getBoundingClientRect(), pointer),
      );
      const onDocument = reverseScale(zoom.scale, reverseTranslate(zoom.translation, rect));
      return { rect, hitIds: getCanvasMarqueeHits(state, viewport, onDocument) };
    },
  });
}
