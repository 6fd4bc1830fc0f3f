import { uniq } from 'es-toolkit';
import type { DescendantCopy } from '#common/api/elementsApi.ts';
import type { ElementLike, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineEdge } from '#common/lines/linePropertyUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { reserveElementIds } from '../actions/elementIdActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { freeEdges, getFreedEdges } from './utils/freedEdges.ts';

/** What copied lines lead to inside a copied container, by its id. */
type JoinedDescendants = ReadonlyMap<string, DescendantCopy[]>;

/** Reserves ids for the cards of copied columns to which copied lines lead: the service copies the cards only later. */
export const reserveJoinedDescendants =
  (originals: readonly ElementLike[]): AppThunk<JoinedDescendants> =>
  (dispatch, getState) => {
    const copiedIds = new Set(originals.map(getElementId));
    const joined = uniq(getConnectingElementIds(originals)).flatMap((id) => {
      const holderId = getElementPathIds(getElements(getState()), id).find((each) => copiedIds.has(each));
      return holderId && holderId !== id ? { id, holderId } : [];
    });

    const byHolder = new Map<string, DescendantCopy[]>();
    if (joined.length === 0) return byHolder;
    const getNewId = dispatch(reserveElementIds(joined.length));
    for (const [order, { id, holderId }] of joined.entries()) {
      const copy = { originalElementId: id, newElementId: getNewId(order) };
      byHolder.set(holderId, [...(byHolder.get(holderId) ?? []), copy]);
    }
    return byHolder;
  };

export const toCopyIds = (descendants: JoinedDescendants) =>
  new Map([...descendants.values()].flat().map((each) => [each.originalElementId, each.newElementId]));

/** The edges that lead to a card in a column. Until its copy has come, they stand where the original's were seen. */
export function getEdgesAtDescendants(elements: ImQVElementMap, originalId: string, ids: ReadonlyMap<string, string>) {
  const line = elements.get(originalId);
  if (!line || !isLine(line)) return {};

  const seen = getFreedEdges(elements, line, LINE_EDGES);
  return Object.fromEntries(
    LINE_EDGES.flatMap((edge) => {
      const stored = getLineEdge(line, edge);
      const elementId = ids.get(stored.elementId ?? '');
      return elementId ? [[edge, { ...stored, ...seen[edge], snapped: true, elementId }]] : [];
    }),
  );
}

type Copying = { copyIds: ReadonlyMap<string, string>; parentId: string };

/**
 * A copy of a line holds on to an element that is not copied only if it leads there from one that is, on the same
 * board. Else it would lie exactly on the original, or point at nothing. No changes for any other element.
 */
export function freeEdgesOfCopy(elements: ImQVElementMap, originalId: string, { copyIds, parentId }: Copying) {
  const line = elements.get(originalId);
  if (!line || !isLine(line)) return {};

  const isAtCopy = (edge: LineEdgeName) => copyIds.has(getLineEdge(line, edge).elementId ?? '');
  if (parentId === getParentId(line) && LINE_EDGES.some(isAtCopy)) return {};
  const loose = LINE_EDGES.filter((edge) => getLineEdge(line, edge).elementId && !isAtCopy(edge));
  return freeEdges(elements, line, loose);
}
