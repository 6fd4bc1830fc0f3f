import { minBy } from 'es-toolkit';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId, getXPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getGridSize, globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardCanvasElements, getCurrentBoardCanvasOrigin } from './currentBoardSelector.ts';
import { getElementByIdSelector } from './elementSelector.ts';

type PositionProps = { elementId?: string; element?: ImQVElement; gridSize?: number };

/** The place from the canvas document's corner; `origin` is that corner in grid units. */
export const getElementPixelPosition = (element: MaybeElement, origin: Point, gridSize: number): Point => ({
  x: ((getXPosition(element) ?? 0) - origin.x) * gridSize,
  y: ((getYPosition(element) ?? 0) - origin.y) * gridSize,
});

export const makeGetElementPixelPosition = () =>
  createShallowSelector(
    (state: RootState, props: PositionProps) => props.element ?? getElementByIdSelector(state, props),
    (state: RootState) => getCurrentBoardCanvasOrigin(state),
    getGridSize,
    getElementPixelPosition,
  );

const getDistanceFromCorner = (element: MaybeElement) => (getXPosition(element) ?? 0) + (getYPosition(element) ?? 0);

/** The element nearest to the corner; the first, where several are equally near. */
export const getTopLeftElement = createShallowSelector(
  (state: RootState) => getCurrentBoardCanvasElements(state),
  (elements) => minBy([...elements.values()], getDistanceFromCorner),
);

/** Where the element nearest to the corner stands. Nothing for an empty canvas. */
export const getTopLeftElementPositionDetails = createShallowSelector(
  getTopLeftElement,
  (state: RootState) => getCurrentBoardCanvasOrigin(state),
  globalGridSizeSelector,
  (element, origin, gridSize) =>
    element && { elementId: getElementId(element), positionPx: getElementPixelPosition(element, origin, gridSize) },
);
