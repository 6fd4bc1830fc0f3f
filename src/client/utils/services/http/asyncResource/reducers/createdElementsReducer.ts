/*
 * Marks newly created elements as fetched, whether they come in a single action or in a batch. The
 * ids are gathered first and then written together.
 */
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementCreateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import type { AsyncResourcesState } from '../asyncResourceTypes.ts';
import { handleResourceEntityCreation } from './asyncResourceEntityReducer.ts';

/** Takes a batch whole, because each write copies the fetch states of all elements. */
export function createdElementsReducer(state: AsyncResourcesState, action: AppAction): AsyncResourcesState {
  const ids = flattenBatch(action).flatMap((member) =>
    isAction<ElementCreateAction>(member, ELEMENT_CREATE) ? member.id : [],
  );
  // Without a creation the state keeps its reference, so other actions cause no change here.
  return ids.length > 0 ? { ...state, elements: handleResourceEntityCreation(state.elements ?? {}, ids) } : state;
}
