import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation, ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation, isElementOnCanvas, isLocationInList } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getElementId,
  getLocation,
  getWidth,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getElementSize } from '../elementSize.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { createAndEditElement } from './elementEditActions.ts';

/** The gap in grid units. */
const GAP_BELOW = 1;

/** The place that lies `offset` grid units from the element on a canvas, or comes next in a list. */
export function getLocationNextTo(state: RootState, element: ImQVElement, offset: Point): ElementLocation | undefined {
  const location = getLocation(element);
  if (location && isLocationInList(location)) {
    const listIds = getElementChildIdsSorted()(state, { elementId: location.parentId });
    const index = listIds.indexOf(getElementId(element) ?? '') + 1;
    return buildListLocation({ listId: location.parentId, index });
  }
  if (!location || !isElementOnCanvas(element)) return undefined;

  const position = { x: (getXPosition(element) ?? 0) + offset.x, y: (getYPosition(element) ?? 0) + offset.y };
  return { ...location, position };
}

/** A new note under the element, ready to be typed into. Under a note it is as wide as that one. */
export const createElementBelow =
  ({ elementId, creationSource }: { elementId: string; creationSource?: ElementCreationSource }): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const element = getElementByIdSelector(state, { elementId });
    if (!element) return;

    const gridSize = getGridSize(state);
    const height = Math.round(getElementSize(element, gridSize).height / gridSize);
    const location = getLocationNextTo(state, element, { x: 0, y: height + GAP_BELOW });
    const width = isCard(element) && getWidth(element);
    const content = width ? { width } : undefined;
    if (location)
      dispatch(createAndEditElement({ elementType: ElementType.CARD_TYPE, location, content, creationSource }));
  };
