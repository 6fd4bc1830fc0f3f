import type { Action } from '#common/actions/actionTypes.ts';
import { AsyncResourceType, RESOURCES_MARKED_AS_STALE } from '../asyncResourceConstants.ts';
import type { AsyncResourceEntities } from '../asyncResourceTypes.ts';
import { defaultAsyncResourceTypeReducer, isAsyncResourceAction } from './asyncResourceEntityReducer.ts';

export function elementsAsyncResourceReducer(elements: AsyncResourceEntities, action: Action): AsyncResourceEntities {
  // A board is an element too, but stale contents say nothing about its own record.
  const isBoardFetch =
    isAsyncResourceAction(action) &&
    action.resource === AsyncResourceType.boards &&
    action.type !== RESOURCES_MARKED_AS_STALE;
  return isBoardFetch ? defaultAsyncResourceTypeReducer(elements, action) : elements;
}
