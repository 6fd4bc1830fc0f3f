import type { ImQVElement, ImQVElementMap, LineEdge } from '#common/elements/elementModel.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineEdge } from '#common/lines/linePropertyUtils.ts';
import { clamp } from '#common/maths/clamp.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { asPoint, difference, getPoint, reverseScale, scale } from '#common/maths/geometry/point.ts';
import { getOutline, getPlanePosition, moveOutline, type Outline } from './elementOutline.ts';
import type { EdgeAim, LineAims } from './lineGeometry.ts';

/** How far a drag has carried the first element of the branch, in pixels at zoom 1. */
export type GetDragOffset = (branch: readonly ImQVElement[]) => Point | undefined;

export type LineSetting = { elements: ImQVElementMap; gridSize: number; getDragOffset?: GetDragOffset };

export const toPin = (point: Point, box: Rect) => reverseScale(box.width, difference(box, point));

const fromPin = (pin: Point, box: Rect) =>
  getPoint(box.left + clamp(0, 1, pin.x) * box.width, box.top + clamp(0, box.height, pin.y * box.width));

/** The outline at which an edge aims, counted from the line's position. Nothing for a free edge. */
export function getEdgeOutline(line: ImQVElement, edge: LineEdgeName, setting: LineSetting) {
  const { elements, gridSize, getDragOffset } = setting;
  const branch = getEdgeBranch(elements, line, edge);
  const outline = getOutline(branch, gridSize);
  if (!outline) return undefined;

  return moveOutline(difference(getPlanePosition(line, gridSize), getDragOffset?.(branch) ?? getPoint(0, 0)), outline);
}

function getEdgeAim(edge: LineEdge, outline: Outline | undefined, gridSize: number): EdgeAim {
  if (outline && !edge.fixed) return outline;
  return { origin: outline && edge.pin ? fromPin(edge.pin, outline.box) : scale(gridSize, asPoint(edge)), rects: [] };
}

/** Whether one collapsed column holds both ends: all that is left of the line would be a head on the column's title. */
export function isLineFolded(line: ImQVElement, { elements }: LineSetting) {
  const [start, end] = LINE_EDGES.map((edge) => getEdgeBranch(elements, line, edge).slice(1).find(getCollapsed));
  return !!start && start === end;
}

export function getLineAims(line: ImQVElement, setting: LineSetting): LineAims {
  const getAim = (edge: LineEdgeName) =>
    getEdgeAim(getLineEdge(line, edge), getEdgeOutline(line, edge, setting), setting.gridSize);
  return { start: getAim('start'), end: getAim('end') };
}
