import { Map as ImMap } from 'immutable';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { UserNavigation } from '#common/users/userModel.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import {
  AsyncResourceType,
  RESOURCES_FETCHED,
} from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';

/** When each board was last viewed, by its id. */
export type NavigationHistoryState = ImMap<string, number>;

type FetchedAction = { type: typeof RESOURCES_FETCHED; resource: string; data?: { history?: UserNavigation[] } };

function recordNavigation(
  state: NavigationHistoryState,
  { newBoardId, previousBoardId, timestamp }: UserNavigateAction,
) {
  const withNewBoard = newBoardId ? state.set(newBoardId, timestamp) : state;
  // The board that was left ranks right below the new one, and above every older visit.
  return previousBoardId ? withNewBoard.set(previousBoardId, timestamp - 1) : withNewBoard;
}

export function navigationHistoryReducer(
  state: NavigationHistoryState = ImMap(),
  action: UserNavigateAction | FetchedAction,
): NavigationHistoryState {
  switch (action.type) {
    case USER_NAVIGATE:
      return recordNavigation(state, action);
    case RESOURCES_FETCHED:
      if (action.resource !== AsyncResourceType.history) return state;
      return (action.data?.history ?? []).reduce((times, visit) => times.set(visit.elementId, visit.lastView), state);
    default:
      return state;
  }
}
