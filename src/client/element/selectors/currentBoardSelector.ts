import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { DEFAULT_CANVAS_ORIGIN } from '#common/elements/utils/elementPositionUtils.ts';
import { getCanvasOrigin, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { asPoint, scale } from '#common/maths/geometry/point.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoard, getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { elementGraphSelector } from './elementGraphSelector.ts';
import { getElements } from './elementSelector.ts';

export const getCurrentBoardChildIds = (state: RootState) =>
  elementGraphSelector(state)[getCurrentBoardId(state) ?? ''];

/** In no particular order. */
export const getCurrentBoardCanvasElements = createShallowSelector(
  getElements,
  getCurrentBoardChildIds,
  (elements, childIds = []) =>
    childIds.map((id) => elements.get(id)).filter((element): element is ImQVElement => isElementOnCanvas(element)),
);

export const getCurrentBoardCanvasElementIds = createShallowSelector(getCurrentBoardCanvasElements, (elements) =>
  elements.flatMap((element) => getElementId(element) ?? []),
);

export const getCurrentBoardCanvasOrigin = createShallowSelector(
  (state: RootState) => getCurrentBoard(state),
  (board) => asPoint(getCanvasOrigin(board) ?? DEFAULT_CANVAS_ORIGIN),
);

export const getCurrentBoardCanvasOriginPx = createShallowSelector(
  getCurrentBoardCanvasOrigin,
  globalGridSizeSelector,
  (origin, gridSize) => scale(gridSize, origin),
);
