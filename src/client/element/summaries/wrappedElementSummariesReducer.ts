import type { Action } from '#common/actions/actionTypes.ts';
import { ELEMENTS_LOAD_INTO_WORKER_CACHE } from '#common/elements/elementsConstants.ts';
import { deriveCacheOperation } from '../../cache/utils/cacheOperationDataBuilder.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { elementSummariesReducer } from './elementSummariesReducer.ts';

/** This reducer runs after the slices, and brings the summaries in step with what the action did to the elements. */
export function wrappedElementSummariesReducer(
  previousState: RootState | undefined,
  nextState: RootState,
  action: Action,
): RootState {
  if (action.type === ELEMENTS_LOAD_INTO_WORKER_CACHE) return nextState;

  // A restored state comes without its cache, so none of its elements has a summary yet.
  const summarised = previousState?.has('cache') ? getElements(previousState) : undefined;
  const operation = deriveCacheOperation(action, getElements(nextState), summarised);
  if (!operation) return nextState;

  const summaries = elementSummariesReducer(getElementSummariesSelector(nextState), operation);
  return nextState.set('cache', nextState.get('cache').set('elementSummaries', summaries));
}
