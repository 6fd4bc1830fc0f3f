import { getCanvasElementBoxes, getElementBox } from '#client/canvas/layout/elementBoxes.ts';
import { getLineSpan } from '#client/canvas/layout/lineSpan.ts';
import { forceElementsMeasurements } from '#client/components/measurementsStore/forceMeasurementsActions.ts';
import { moveElements } from '#client/element/actions/elementMoveActions.ts';
import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { getAdjustedElementMeasurement } from '#client/element/dnd/groupRect.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { getEditableSelection } from '#client/workspace/shortcuts/elementShortcutActions.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementIds, getLocation, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import type { Arrangement } from './arrangementConstants.ts';
import { getArrangementShifts, getLeastCount } from './arrangementUtils.ts';

/** A line that ends at an element follows that one. */
const isArrangeable = (element: ImQVElement) =>
  isElementOnCanvas(element) && !isLocked(element) && getConnectingElementIds([element]).length === 0;

export const getArrangeableSelection = (state: RootState) => getEditableSelection(state).filter(isArrangeable);

/** In pixels on the board's plane. A tile counts by its picture, without its name. */
function getArrangementRect(state: RootState, element: ImQVElement) {
  const gridSize = getGridSize(state);
  if (isLine(element)) return scale(gridSize, asRect(getLineSpan(getElements(state), element)));
  return getAdjustedElementMeasurement(element, scale(gridSize, asRect(getElementBox(element))), gridSize);
}

const getPlaceKey = (x: unknown, y: unknown) => `${x},${y}`;

/** What lies exactly over a locked element hides it, and nobody would look for it there. */
const getLockedPlaces = (state: RootState) =>
  new Set(
    getCanvasElementBoxes(state)
      .filter(({ element }) => isLocked(element))
      .map(({ left, top }) => getPlaceKey(left, top)),
  );

/** Aligns or distributes, to whole grid units and in one move. */
export const arrangeSelectedElements =
  (arrangement: Arrangement): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const elements = getArrangeableSelection(state);
    if (elements.length < getLeastCount(arrangement)) return;

    dispatch(forceElementsMeasurements(getElementIds(elements)));
    const rects = elements.map((element) => getArrangementRect(state, element));
    const { axis, shifts } = getArrangementShifts(rects, arrangement);

    const lockedPlaces = getLockedPlaces(state);
    const moves = elements.flatMap((element, index) => {
      const [id, location] = [getElementId(element), getLocation(element)];
      const before = Number(location?.position?.[axis] ?? 0);
      const after = Math.round(before + shifts[index] / getGridSize(state));
      if (!id || !location || after === before) return [];
      const position = { ...location.position, [axis]: after };
      if (lockedPlaces.has(getPlaceKey(position.x, position.y))) return [];
      // The way that it goes fits no other place, to which somebody else may have moved it.
      return { id, location: { ...location, position }, expected: { location } };
    });
    unlessRefused(() => dispatch(moveElements({ moves })));
  };
