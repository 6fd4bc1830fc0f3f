import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, equals } from '#common/maths/geometry/point.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { NO_TRANSLATION, type Zoom } from '../zoom/zoomConstants.ts';

const canvasZoomStateSelector = (state: RootState) => state.get('app').get('canvas').get('zoom');

export const canvasZoomModeSelector = (state: RootState) => canvasZoomStateSelector(state).get('mode');
export const canvasZoomScaleSelector = (state: RootState) => canvasZoomStateSelector(state).get('scale');
export const canvasZoomTargetScaleSelector = (state: RootState) => canvasZoomStateSelector(state).get('targetScale');

const canvasZoomTranslationPxSelector = (state: RootState) => canvasZoomStateSelector(state).get('translation');

export const canvasZoomTranslationPxPojoSelector = createShallowSelector(
  canvasZoomTranslationPxSelector,
  (translation): Point => asPoint(translation),
);

/** The committed zoom. While a gesture runs, the page is ahead of it. */
export const getCanvasZoom = createShallowSelector(
  canvasZoomScaleSelector,
  canvasZoomTranslationPxPojoSelector,
  (scale, translation): Zoom => ({ scale, translation }),
);

/** Whether the document is shown at full size or larger, from the corner of the scroll area. */
export const isCanvasZoomPlain = (state: RootState) =>
  canvasZoomScaleSelector(state) >= 1 &&
  !canvasZoomModeSelector(state) &&
  equals(canvasZoomTranslationPxPojoSelector(state), NO_TRANSLATION);
