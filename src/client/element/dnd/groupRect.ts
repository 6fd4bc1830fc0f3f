import { DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { Margins, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { round } from '#common/maths/geometry/point.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { ELEMENT_GAP_PX } from '../../utils/grid/gridUtils.ts';
import { LINE_HIT_AREA } from '../line/lineUiConstants.ts';

/** The way, in grid units, from the corner of an element in icon view to the corner of its icon. */
export const BOARD_ALIGNMENT_OFFSET = 1;

/** The room that an element takes on the grid, given its measured box. */
export function getAdjustedElementMeasurement(element: ElementLike, measurement: object, gridSize: number): Rect {
  const { x, y, width, height } = asRect(measurement);
  if (isIconViewLike(element)) {
    const inset = BOARD_ALIGNMENT_OFFSET * gridSize;
    const side = DEFAULT_ICON_VIEW_WIDTH * gridSize - 2 * inset;
    return asRect({ x: x + inset, y: y + inset, width: side, height: side });
  }
  const growth = isLine(element) ? -LINE_HIT_AREA : ELEMENT_GAP_PX;
  return asRect({ x, y, width: width + growth, height: height + growth });
}

type Group = {
  elements: ElementLike[];
  /** The element's box in pixels. An element without one does not count. */
  getMeasurement: (element: ElementLike) => object | null | undefined;
  gridSize: number;
  rounded?: boolean;
};

export function getBoundingRectInGridUnits({ elements, getMeasurement, gridSize, rounded = true }: Group): Margins {
  const { left, right, top, bottom } = getBoundingRect(
    elements.flatMap((element) => {
      const measurement = getMeasurement(element);
      return measurement ? [getAdjustedElementMeasurement(element, measurement, gridSize)] : [];
    }),
  );
  const sides = { left: left / gridSize, right: right / gridSize, top: top / gridSize, bottom: bottom / gridSize };
  return rounded ? round(sides) : sides;
}
