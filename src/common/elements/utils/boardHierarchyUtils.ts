import type { ElementId, ElementLike } from '../elementModel.ts';
import { calculateElementGraphSelectorData } from './elementGraphData.ts';
import { createQVElementSummaryMap } from './elementSummaryUtils.ts';
import { isBoard } from './elementTypeUtils.ts';

/** For each board, the boards that show it: itself or an alias of it, directly or in a column. */
export function buildBoardHierarchies(elements: Iterable<ElementLike>): Record<ElementId, ElementId[]> {
  const summaries = createQVElementSummaryMap(elements);
  const { columnIdToParentBoardIdMap, elementIdToVirtualParentIdsMap } = calculateElementGraphSelectorData(summaries);
  const hierarchies: Record<ElementId, ElementId[]> = {};

  for (const { _id: id, elementType, location } of summaries.values()) {
    if (!isBoard(elementType)) continue;
    // The virtual parents lack the board's own place when that is a column or is not loaded.
    const parentIds = [...(elementIdToVirtualParentIdsMap[id] ?? []), location.parentId ?? []].flat();
    hierarchies[id] = [...new Set(parentIds.map((parentId) => columnIdToParentBoardIdMap[parentId] ?? parentId))];
  }
  return hierarchies;
}
