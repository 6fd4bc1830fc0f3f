import { pick } from 'es-toolkit';
import { calculateElementGraphSelectorData } from '#common/elements/utils/elementGraphData.ts';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { areBoardHierarchiesInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getBoardHierarchiesMapSelector } from '../board/hierarchy/boardHierarchiesSelector.ts';
import { type BoardHierarchies, getBoardHierarchiesParentGraph } from '../board/hierarchy/boardHierarchyGraphUtil.ts';

/** The summaries are the same object until an element comes, goes, or changes its type, parent, section or target. */
export const elementGraphDataSelector = createShallowSelector(getElementSummariesSelector, (summaries) =>
  calculateElementGraphSelectorData(summaries),
);

export const elementGraphSelector = (state: RootState) => elementGraphDataSelector(state).elementGraph;

export const parentIdMapSelector = (state: RootState) => elementGraphDataSelector(state).parentIdMap;

export const boardVisibleElementGraphSelector = (state: RootState) =>
  elementGraphDataSelector(state).boardVisibleElementGraph;

export const aliasIdToPhysicalIdMapSelector = createShallowSelector(
  elementGraphDataSelector,
  (data) => data.aliasIdToPhysicalIdMap,
);

export const boardIdToAliasIdsMapSelector = createDeepSelector(
  elementGraphDataSelector,
  (data) => data.boardIdToAliasIdsMap,
);

const columnIdToParentBoardIdMapSelector = createShallowSelector(
  elementGraphDataSelector,
  (data) => data.columnIdToParentBoardIdMap,
);

const elementIdToVirtualParentIdsMapSelector = createDeepSelector(
  elementGraphDataSelector,
  (data) => data.elementIdToVirtualParentIdsMap,
);

/** The same object until a board comes, goes or moves, so that a new note does not make the graph below anew. */
const boardIdToParentIdMapSelector = createShallowSelector(
  getBoardHierarchiesMapSelector,
  parentIdMapSelector,
  (hierarchies, parentIds) => pick(parentIds, Object.keys(hierarchies)),
);

/** Leads from a board to those above it, also through its aliases. Empty until all hierarchies are loaded. */
export const fullVirtualBoardParentGraphSelector = createDeepSelector(
  areBoardHierarchiesInitialised,
  getBoardHierarchiesMapSelector,
  columnIdToParentBoardIdMapSelector,
  elementIdToVirtualParentIdsMapSelector,
  boardIdToParentIdMapSelector,
  (isInitialised, hierarchies, columnParentIds, virtualParentIds, ownParentIds): BoardHierarchies =>
    isInitialised ? getBoardHierarchiesParentGraph(hierarchies, columnParentIds, virtualParentIds, ownParentIds) : {},
);
