import type { ImQVElement, ImQVElementMap, LineEdge } from '#common/elements/elementModel.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineEdge } from '#common/lines/linePropertyUtils.ts';
import { getElementBox } from '../../../canvas/layout/elementBoxes.ts';
import { getEdgeArea } from '../../../canvas/layout/lineSpan.ts';
import { drawnLineEnds } from './drawnLineEnds.ts';

/** Where the edge was seen to end; of a line that is not on the page, at the middle of its element. */
function getFreedEdge(elements: ImQVElementMap, line: ImQVElement, edge: LineEdgeName): LineEdge {
  const { left, top, right, bottom } = getEdgeArea(elements, line, edge);
  const box = getElementBox(line);
  const middle = { x: (left + right) / 2 - box.left, y: (top + bottom) / 2 - box.top };
  return { ...(drawnLineEnds.get(box.id)?.[edge] ?? middle), snapped: false };
}

/** The changes of content that let these edges go of their elements. */
export const freeEdges = (elements: ImQVElementMap, line: ImQVElement, edges: LineEdgeName[]) =>
  Object.fromEntries(edges.map((edge) => [edge, getFreedEdge(elements, line, edge)]));

type Copying = { copyIds: ReadonlyMap<string, string>; parentId: string };

/**
 * A copy of a line holds on to an element that is not copied only if it leads there from one that is, on the same
 * board. Else it would lie exactly on the original, or point at nothing. No changes for any other element.
 */
export function freeEdgesOfCopy(elements: ImQVElementMap, originalId: string, { copyIds, parentId }: Copying) {
  const line = elements.get(originalId);
  if (!line || !isLine(line)) return {};

  const isAtCopy = (edge: LineEdgeName) => copyIds.has(getLineEdge(line, edge).elementId ?? '');
  const isInsideCopy = (edge: LineEdgeName) =>
    getEdgeBranch(elements, line, edge).some((each) => copyIds.has(getElementId(each) ?? ''));
  const mayHoldOn = parentId === getParentId(line) && LINE_EDGES.some(isAtCopy);
  const loose = LINE_EDGES.filter(
    (edge) => getLineEdge(line, edge).elementId && !isAtCopy(edge) && (!mayHoldOn || isInsideCopy(edge)),
  );
  return freeEdges(elements, line, loose);
}
