import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { isWorkspaceSectionCanvas } from '../../workspace/workspacePropertyUtils.ts';
import type { MeasurementsState } from './measurementsTypes.ts';

export const EMPTY_RECTANGLE: Rect = { x: 0, y: 0, top: 0, right: 0, bottom: 0, left: 0, width: 0, height: 0 };

export const getMeasurementsMap = (state: MeasurementsState) => state.get('elementMeasurements');

export const getShallowMeasurementsMap = createShallowSelector(getMeasurementsMap, (map) => map.toObject());

export const getElementMeasurements = (state: MeasurementsState, { id }: { id: string }) =>
  getMeasurementsMap(state).get(id);

/** Around the drawn elements of the canvas, lines excepted. It never ends left of or above the document's corner. */
export const getCanvasElementMeasurementsBoundingRect = createShallowSelector(getMeasurementsMap, (map): Rect => {
  let [left, top, right, bottom] = [Infinity, Infinity, 0, 0];

  for (const box of map.values()) {
    if (!isWorkspaceSectionCanvas(box) || isLine(box.get('elementType'))) continue;
    left = Math.min(left, box.get('left'));
    top = Math.min(top, box.get('top'));
    right = Math.max(right, box.get('right'));
    bottom = Math.max(bottom, box.get('bottom'));
  }

  if (left === Infinity) return EMPTY_RECTANGLE;
  return { x: left, y: top, left, top, right, bottom, width: right - left, height: bottom - top };
});
