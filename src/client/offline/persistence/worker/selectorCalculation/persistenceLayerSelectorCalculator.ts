/*
 * Works out how many elements of each type the boards and aliases on the current board hold, and
 * posts the result to the window as a cache update. The caller runs the recalculation after each
 * change of the store. The last posted result is remembered, so a change that leaves the counts
 * alone sends nothing.
 */
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import { SELECTORS_CACHE_UPDATE } from '#client/reducers/cache/cacheConstants.ts';
import type { ElementCountsMap } from '#client/reducers/cache/selectorsCacheReducer.ts';
import { reduceTypeCounts } from '#common/elements/elementCountsUtils.ts';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { type MessageToWindow, PersistenceLayerMessageType } from '../../utils/persistenceLayerCommunicationTypes.ts';
import {
  getVisibleDescendantElementIds,
  type PersistenceLayerState,
  type PersistenceLayerStore,
  plElementGraphDataSelector,
} from '../store/persistenceLayerStore.ts';

const log = logger.createChannel(LoggerChannel.PERSISTENCE_LAYER_WORKER_SELECTOR_CALCULATOR);

/**
 * Looks up the type of each visible descendant in the summaries and tallies the types, starting
 * from an empty object.
 */
const getVisibleDescendantElementCounts = (state: PersistenceLayerState, id: string) =>
  getVisibleDescendantElementIds(state, id)
    .map((descendantId) => ({ elementType: state.elementSummaries.get(descendantId)?.elementType }))
    .reduce(reduceTypeCounts, {});

/** What each board and alias on the current board holds. An alias's counts also stand under the board that it shows. */
function plCurrentBoardContainerDescendantElementCountsSelector(state: PersistenceLayerState) {
  const counts: ElementCountsMap = {};
  // Without a current board the result is empty, which still replaces earlier counts in the
  // window.
  if (!state.currentBoardId) return counts;

  const { aliasIdToPhysicalIdMap } = plElementGraphDataSelector(state);
  for (const id of getVisibleDescendantElementIds(state, state.currentBoardId)) {
    if (!isBoardLike(state.elementSummaries.get(id)?.elementType)) continue;
    // An alias is counted by the board it shows; any other id stands for itself.
    const boardId = aliasIdToPhysicalIdMap[id] ?? id;
    // Counts each board once. If aliases x and y both show board b, the first fills the entry of
    // b, and x, y and b then share one object.
    counts[boardId] ??= getVisibleDescendantElementCounts(state, boardId);
    counts[id] = counts[boardId];
  }
  return counts;
}

export function createPersistenceLayerSelectorCalculator(
  store: PersistenceLayerStore,
  post: (message: MessageToWindow) => void,
) {
  let lastPosted: ElementCountsMap | undefined;

  function handleSelectorRecalculation() {
    const start = performance.now();
    const elementCountsMap = plCurrentBoardContainerDescendantElementCountsSelector(store.getState());
    // Nothing has been posted at first, so the first result goes out even when it is empty. Later
    // ones are compared by content, since the object is built anew each time.
    if (deepEqual(elementCountsMap, lastPosted)) return;

    lastPosted = elementCountsMap;
    const action = { type: SELECTORS_CACHE_UPDATE, data: { elementCountsMap } } as const;
    post({ type: PersistenceLayerMessageType.ACTION, action });
    log.info(`Calculated the selector results in ${(performance.now() - start).toFixed(2)} ms`);
  }

  return { handleSelectorRecalculation };
}
