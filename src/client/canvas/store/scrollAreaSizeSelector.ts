import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { toSize } from './canvasSizeSelector.ts';

const getScrollAreaSize = (state: RootState) => state.get('app').get('canvas').get('scrollAreaSize');

/** Null until a zoom has given the scroll area a size of its own. */
export const getScrollAreaSizeAsObject = createShallowSelector(getScrollAreaSize, (size) => size && toSize(size));
