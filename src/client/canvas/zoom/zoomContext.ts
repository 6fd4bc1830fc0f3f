import { createContext, useContext } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { NO_ZOOM } from './zoomConstants.ts';

/** The values are getters, so that a zoom redraws no element. */
type ZoomContextValue = { getContextZoomScale: () => number; getContextZoomTranslationPx: () => Point };

/** Outside a canvas nothing is zoomed. */
export const ZoomContext = createContext<ZoomContextValue>({
  getContextZoomScale: () => NO_ZOOM.scale,
  getContextZoomTranslationPx: () => NO_ZOOM.translation,
});

export const useZoomContext = () => useContext(ZoomContext);
