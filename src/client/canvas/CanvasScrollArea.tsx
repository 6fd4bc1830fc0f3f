import type { ReactNode, Ref } from 'react';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getCanvasContentRect } from './layout/canvasElementRects.ts';
import { getCanvasSizePojo } from './store/canvasSizeSelector.ts';
import { canvasZoomModeSelector, getCanvasZoom } from './store/canvasZoomSelector.ts';
import { getScrollAreaSizeAsObject } from './store/scrollAreaSizeSelector.ts';
import { calculateRenderedScrollAreaSize } from './zoom/zoomScrollAreaSizeUtils.ts';

const getRenderedScrollAreaSize = createShallowSelector(
  getCanvasSizePojo,
  getCanvasContentRect,
  getCanvasZoom,
  canvasZoomModeSelector,
  getScrollAreaSizeAsObject,
  (canvasSize, canvasElementsBoundingRect, zoom, zoomMode, savedScrollAreaSize) =>
    calculateRenderedScrollAreaSize({ canvasSize, canvasElementsBoundingRect, zoom, zoomMode, savedScrollAreaSize }),
);

/** Sets how far the viewport scrolls. */
export function CanvasScrollArea({ ref, children }: { ref?: Ref<HTMLDivElement>; children?: ReactNode }) {
  const size = useAppSelector(getRenderedScrollAreaSize);
  return (
    <div ref={ref} className="CanvasScrollArea" data-long-press-delay="500" style={size}>
      {children}
    </div>
  );
}
