/*
 * Holds the worker's state, which is the current board's id and the element summaries, and derives
 * the element graph from it. Dispatching runs the reducer synchronously and replaces the state
 * object, so callers have to ask for the state again after a dispatch. The graph selector takes
 * the summaries alone as its input, and the descendant lookup is built on it.
 */
import { CURRENT_BOARD_ID_SET, VISIBLE_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import {
  type ElementSummaries,
  elementSummariesReducer,
  initialElementSummariesState,
} from '#client/element/summaries/elementSummariesReducer.ts';
import { calculateElementGraphSelectorData } from '#common/elements/utils/elementGraphData.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { PersistenceLayerAction } from '../../utils/persistenceLayerCommunicationTypes.ts';

/** Only the structure of the stored elements is kept in memory. */
export type PersistenceLayerState = { currentBoardId: string; elementSummaries: ElementSummaries };

function persistenceLayerRootReducer(state: PersistenceLayerState, action: PersistenceLayerAction) {
  switch (action.type) {
    case CURRENT_BOARD_ID_SET:
    case VISIBLE_BOARD_ID_SET:
      // A missing board id becomes an empty string, which the selector calculation takes as no
      // current board.
      return { ...state, currentBoardId: action.boardId ?? '' };
    default:
      // Every other action goes to the summaries reducer, and the board id stays as it is.
      return { ...state, elementSummaries: elementSummariesReducer(state.elementSummaries, action) };
  }
}

export function createPersistenceLayerStore() {
  let state: PersistenceLayerState = { currentBoardId: '', elementSummaries: initialElementSummariesState };

  return {
    getState: () => state,
    dispatch(action: PersistenceLayerAction) {
      state = persistenceLayerRootReducer(state, action);
    },
  };
}

export type PersistenceLayerStore = ReturnType<typeof createPersistenceLayerStore>;

export const plElementGraphDataSelector = createShallowSelector(
  (state: PersistenceLayerState) => state.elementSummaries,
  calculateElementGraphSelectorData,
);

export function getVisibleDescendantElementIds(state: PersistenceLayerState, id: string) {
  const { boardVisibleElementGraph, elementGraph } = plElementGraphDataSelector(state);
  // The graph of visible elements takes precedence, and the general graph serves ids that it
  // lacks. An id in neither has no descendants, so callers can loop over the result without a
  // check.
  return boardVisibleElementGraph[id] ?? elementGraph[id] ?? [];
}
