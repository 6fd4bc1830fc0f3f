import type { MapOf } from 'immutable';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const toSize = (size: MapOf<Size>): Size => ({ width: size.get('width'), height: size.get('height') });

const getCanvasSize = (state: RootState) => state.get('app').get('canvas').get('size');

/** The size of the canvas document, in pixels before the zoom. The same object until it changes. */
export const getCanvasSizePojo = createShallowSelector(getCanvasSize, toSize);
