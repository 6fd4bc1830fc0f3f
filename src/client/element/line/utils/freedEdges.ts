import { getElementBox } from '#client/canvas/layout/elementBoxes.ts';
import { getEdgeArea } from '#client/canvas/layout/lineSpan.ts';
import type { ImQVElement, ImQVElementMap, LineEdge } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import { drawnLineEnds } from './drawnLineEnds.ts';

/** Where the edge was seen to end. On a line that is not on the page, that is the middle of its element. */
function getFreedEdge(elements: ImQVElementMap, line: ImQVElement, edge: LineEdgeName): LineEdge {
  const { left, top, right, bottom } = getEdgeArea(elements, line, edge);
  const box = getElementBox(line);
  const middle = { x: (left + right) / 2 - box.left, y: (top + bottom) / 2 - box.top };
  return { ...(drawnLineEnds.get(box.id)?.[edge] ?? middle), snapped: false };
}

export const getFreedEdges = (elements: ImQVElementMap, line: ImQVElement, edges: LineEdgeName[]) =>
  Object.fromEntries(edges.map((edge) => [edge, getFreedEdge(elements, line, edge)]));

/** The changes of content that let these edges go of their elements. What is left of a curve stays on its course. */
export function freeEdges(elements: ImQVElementMap, line: ImQVElement, edges: LineEdgeName[]) {
  const control = edges.length > 0 && drawnLineEnds.get(getElementId(line) ?? '')?.getFreedControl(edges);
  return { ...getFreedEdges(elements, line, edges), ...(control && { control }) };
}
