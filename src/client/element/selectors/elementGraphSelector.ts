import { calculateElementGraphSelectorData } from '#common/elements/utils/elementGraphData.ts';
import {
  createCustomEqualShallowSelector,
  createDeepSelector,
  createShallowSelector,
} from '#common/utils/selectorFactories.ts';
import { areBoardHierarchiesInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { getDeepChildrenModCache, getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import type { DeepChildrenModCache } from '../../reducers/cache/deepChildrenModCacheReducer.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getBoardHierarchiesMapSelector } from '../board/hierarchy/boardHierarchiesSelector.ts';
import { type BoardHierarchies, getBoardHierarchiesParentGraph } from '../board/hierarchy/boardHierarchyGraphUtil.ts';
import type { ElementSummaries } from '../summaries/elementSummariesReducer.ts';

type GraphInputs = [ElementSummaries, DeepChildrenModCache];

// The sizes catch what marks no container: a root board that is loaded alone, a restored state and its sign-out.
const elementGraphEqualityChecker = ([lastSummaries, lastMarks]: GraphInputs, [summaries, marks]: GraphInputs) =>
  lastMarks === marks && lastSummaries.size === summaries.size;

const createCustomElementChildrenSelector = createCustomEqualShallowSelector(elementGraphEqualityChecker);

export const elementGraphDataSelector = createCustomElementChildrenSelector(
  getElementSummariesSelector,
  getDeepChildrenModCache,
  (summaries) => calculateElementGraphSelectorData(summaries),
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

/** Board id to the boards above it, those that hold an alias of it included. Empty until all hierarchies are loaded. */
export const fullVirtualBoardParentGraphSelector = createDeepSelector(
  areBoardHierarchiesInitialised,
  getBoardHierarchiesMapSelector,
  columnIdToParentBoardIdMapSelector,
  elementIdToVirtualParentIdsMapSelector,
  (isInitialised, hierarchies, columnParentIds, virtualParentIds): BoardHierarchies =>
    isInitialised ? getBoardHierarchiesParentGraph(hierarchies, columnParentIds, virtualParentIds) : {},
);
