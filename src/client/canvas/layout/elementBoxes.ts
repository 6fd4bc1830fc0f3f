// Most elements of a large board are not in the page, so what they cover is worked out here:
// from the stored position, and the size that was last measured or else an estimate.

import { isCommentPin } from '#common/comments/commentDisplayUtils.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getXPosition, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineEdge } from '#common/lines/linePropertyUtils.ts';
import type { Margins, Size } from '#common/maths/geometry/geometryTypes.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardCanvasElements } from '../../element/selectors/currentBoardSelector.ts';
import { getDefaultCanvasElementSize } from './defaultElementSize.ts';

/** Edges in grid units on the board's plane: neither the origin, the grid size nor the zoom changes them. */
export type PlaneArea = Margins;

type Corner = Pick<PlaneArea, 'left' | 'top'>;

export type ElementBox = PlaneArea & {
  id: string;
  element: ImQVElement;
  isLine: boolean;
  isNote: boolean;
  isPin: boolean;
  isMeasured: boolean;
  /** Only a line has free ends. */
  freeEnds?: PlaneArea[];
};

const measuredSizes = new Map<string, Size>();
const boxes = new WeakMap<ImQVElement, ElementBox>();
let sizesVersion = 0;

/** Notes a size in grid units, which outlives the element's view. */
export function rememberElementSize(element: ImQVElement, size: Size) {
  const box = getElementBox(element);
  box.isMeasured = true;
  const known = measuredSizes.get(box.id);
  if (known?.width === size.width && known.height === size.height) return;

  measuredSizes.set(box.id, size);
  // The box changes in place: a scroll measures on every frame, and must not have the list of all boxes rebuilt.
  box.right = box.left + size.width;
  box.bottom = box.top + size.height;
  sizesVersion += 1;
}

/** Forgets the sizes of all elements, or of those that the test names. */
export function forgetElementSizes(isGone: (id: string) => boolean = () => true) {
  for (const id of measuredSizes.keys()) if (isGone(id)) measuredSizes.delete(id);
}

/** The point at which the line ends while nothing is joined there. */
export function getFreeEnd(line: ImQVElement, edge: LineEdgeName, { left, top }: Corner): PlaneArea {
  const end = getLineEdge(line, edge);
  const [x, y] = [end.x, end.y].map((value) => (typeof value === 'number' ? value : 0));
  return { left: left + x, right: left + x, top: top + y, bottom: top + y };
}

const getFreeEnds = (line: ImQVElement, corner: Corner) =>
  LINE_EDGES.filter((edge) => !getLineEdge(line, edge).elementId).map((edge) => getFreeEnd(line, edge, corner));

function createElementBox(element: ImQVElement): ElementBox {
  const id = getElementId(element) ?? '';
  const { width, height } = measuredSizes.get(id) ?? getDefaultCanvasElementSize(element);
  const left = getXPosition(element) ?? 0;
  const top = getYPosition(element) ?? 0;
  return {
    id,
    element,
    isLine: isLine(element),
    isNote: isCard(element),
    isPin: isCommentPin(element),
    isMeasured: false,
    freeEnds: isLine(element) ? getFreeEnds(element, { left, top }) : undefined,
    left,
    top,
    right: left + width,
    bottom: top + height,
  };
}

export function getElementBox(element: ImQVElement): ElementBox {
  let box = boxes.get(element);
  if (!box) {
    box = createElementBox(element);
    boxes.set(element, box);
  }
  return box;
}

export const getCanvasElementBoxes = createShallowSelector(getCurrentBoardCanvasElements, (elements) =>
  elements.map(getElementBox),
);

/** What the elements cover together, or null on an empty canvas. Of a line only the free ends count. */
export const getCanvasContentArea = createShallowSelector(
  getCanvasElementBoxes,
  () => sizesVersion,
  (all): PlaneArea | null => {
    const area = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
    const include = (box: PlaneArea) => {
      area.left = Math.min(area.left, box.left);
      area.top = Math.min(area.top, box.top);
      area.right = Math.max(area.right, box.right);
      area.bottom = Math.max(area.bottom, box.bottom);
    };
    for (const box of all) {
      if (box.freeEnds) box.freeEnds.forEach(include);
      else include(box);
    }
    return area.left === Infinity ? null : area;
  },
);

/** Runs for every element on every frame of a scroll, so it reads the edges directly. Touching counts. */
export const areasMeet = (a: PlaneArea, b: PlaneArea) =>
  a.left <= b.right && a.right >= b.left && a.top <= b.bottom && a.bottom >= b.top;
