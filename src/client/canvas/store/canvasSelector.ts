// Sizes and points come out as plain records that stay the same object until they change.
import type { MapOf } from 'immutable';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, equals } from '#common/maths/geometry/point.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { NO_TRANSLATION, type Zoom } from '../zoom/zoomConstants.ts';

const getSlice = (state: RootState) => state.get('app').get('canvas');

const toSize = (size: MapOf<Size>): Size => ({ width: size.get('width'), height: size.get('height') });

export const getCurrentBoardInitialCanvasOrigin = (state: RootState): Point | undefined =>
  asPoint(
    getSlice(state)
      .get('initialState')
      .get(getCurrentBoardId(state) ?? '')
      ?.get('canvasOrigin'),
  ) ?? undefined;

/** Of the canvas document, in pixels before the zoom. */
export const getCanvasSize = createShallowSelector((state: RootState) => getSlice(state).get('size'), toSize);

export const getScrollAreaSize = createShallowSelector(
  (state: RootState) => getSlice(state).get('scrollAreaSize'),
  (size) => size && toSize(size),
);

export const isScaledSelector = (state: RootState) => getSlice(state).get('scaled');

const canvasZoomStateSelector = (state: RootState) => getSlice(state).get('zoom');
export const canvasZoomModeSelector = (state: RootState) => canvasZoomStateSelector(state).get('mode');
export const canvasZoomScaleSelector = (state: RootState) => canvasZoomStateSelector(state).get('scale');
export const canvasZoomTargetScaleSelector = (state: RootState) => canvasZoomStateSelector(state).get('targetScale');

export const canvasZoomTranslationPxSelector = createShallowSelector(
  (state: RootState) => canvasZoomStateSelector(state).get('translation'),
  (translation): Point => asPoint(translation),
);

/** The committed zoom. While a gesture runs, the page is ahead of it. */
export const getCanvasZoom = createShallowSelector(
  canvasZoomScaleSelector,
  canvasZoomTranslationPxSelector,
  (scale, translation): Zoom => ({ scale, translation }),
);

/** The document is shown at full size or larger, from the corner of the scroll area. */
export const isCanvasZoomPlain = (state: RootState) =>
  canvasZoomScaleSelector(state) >= 1 &&
  !canvasZoomModeSelector(state) &&
  equals(canvasZoomTranslationPxSelector(state), NO_TRANSLATION);
