import { getBezierIntersection, getBezierObject } from '#common/maths/geometry/bezierUtil.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint, reverseScale } from '#common/maths/geometry/point.ts';
import { containsRect, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { type ElementBox, getCanvasElementBoxes, type PlaneArea } from '../layout/elementBoxes.ts';
import { getLineSpan } from '../layout/lineSpan.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientRectToCanvasRect } from '../utils/canvasCoordinates.ts';

const NUMBER = /-?\d*\.?\d+(?:e[-+]?\d+)?/gi;

/** Reads a curve from "M start Q control end", whose points count from the corner of the line's own box. */
function readCurve(pathData: string, corner: Point) {
  const numbers = pathData.match(NUMBER)?.map(Number) ?? [];
  if (numbers.length !== 6) return undefined;
  const pointAt = (index: number) => getPoint(corner.x + (numbers[index] ?? 0), corner.y + (numbers[index + 1] ?? 0));
  return getBezierObject(pointAt(0), pointAt(2), pointAt(4));
}

/**
 * A line's own box is only a small marker: its drawing counts, and not the empty corners around the drawing.
 * No answer for a line that is not on the page.
 */
function isLineHit(lineId: string, marquee: Rect, measure: (node: Element) => Rect) {
  const node = document.getElementById(getDomElementId(lineId));
  if (!node) return undefined;
  const path = node.querySelector('.svg-line .line-path');
  if (!path) return isOverlapping(marquee, measure(node));

  const pathRect = measure(path);
  if (containsRect(marquee, pathRect)) return true;
  if (!isOverlapping(marquee, pathRect)) return false;
  return !!getBezierIntersection(marquee, readCurve(path.getAttribute('d') ?? '', measure(node)));
}

/** A pin is drawn above its place, and centred on it. */
function getPinArea({ left, right, top, bottom }: ElementBox): PlaneArea {
  const reach = (right - left) / 2;
  return { left: left - reach, right: left + reach, top: 2 * top - bottom, bottom: top };
}

/** What a rectangle of the canvas document selects, be it in the page or not. Touching an edge is not enough. */
export function getCanvasMarqueeHits(state: RootState, viewport: HTMLElement, marquee: Rect): string[] {
  if (marquee.width <= 0 || marquee.height <= 0) return [];

  const zoom = getCanvasZoom(state);
  const measure = (node: Element) => clientRectToCanvasRect(viewport, node.getBoundingClientRect(), zoom);
  const area = translate(getCurrentBoardCanvasOrigin(state), reverseScale(getGridSize(state), marquee));

  // The test runs for every element on every frame, so it reads the edges directly.
  return getCanvasElementBoxes(state)
    .filter((box) => {
      if (box.isLine)
        return isLineHit(box.id, marquee, measure) ?? containsRect(area, getLineSpan(getElements(state), box.element));
      const { left, right, top, bottom } = box.isPin ? getPinArea(box) : box;
      return left < area.right && right > area.left && top < area.bottom && bottom > area.top;
    })
    .map((box) => box.id);
}
