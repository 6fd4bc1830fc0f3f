import { getElementBox } from '#client/canvas/layout/elementBoxes.ts';
import { syncedMeasurements } from '#client/components/measurementsStore/syncedMeasurements.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint, translate } from '#common/maths/geometry/point.ts';
import { getRectCenterPoint } from '#common/maths/geometry/rect/rectPointUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { translate as translateRect } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getElementSize } from '../../elementSize.ts';

/** What a line needs to know of an element. */
export type Outline = { box: Rect; origin: Point; rects: Rect[] };

export const getMeasurement = (element: ImQVElement | undefined) => syncedMeasurements[getElementId(element) ?? ''];

/** The place in pixels at zoom 1 on the board's plane, which a shift of the canvas's origin leaves as it is. */
export function getPlanePosition(element: ImQVElement, gridSize: number) {
  const { left, top } = getElementBox(element);
  return getPoint(left * gridSize, top * gridSize);
}

export const moveOutline = (offset: Point, { box, origin, rects }: Outline): Outline => ({
  box: translateRect(offset, box),
  origin: translate(offset, origin),
  rects: rects.map((rect) => translateRect(offset, rect)),
});

/**
 * The outline, on the plane, of the first element of a branch whose last one lies on the canvas.
 * Its place comes from the store, since measurements lag a frame behind a move and far elements have none.
 * What is not drawn, as in a collapsed column, is stood in for by what holds it.
 */
export function getOutline(branch: readonly ImQVElement[], gridSize: number): Outline | undefined {
  const holder = branch.at(-1);
  if (!holder) return undefined;

  const corner = getPlanePosition(holder, gridSize);
  const measuredHolder = getMeasurement(holder);
  const measured = branch.map(getMeasurement).find((measurement) => measurement?.width);
  if (!measuredHolder || !measured) {
    const box = asRect({ ...corner, ...getElementSize(holder, gridSize) });
    return { box, origin: getRectCenterPoint(box), rects: [box] };
  }

  const { originOffset, rects } = measured;
  const outline = { box: asRect(measured), origin: translate(originOffset, measured), rects };
  return moveOutline(difference(measuredHolder, corner), outline);
}
