import { Map as ImMap, type MapOf } from 'immutable';
import type { ActionFlags } from '#common/actions/actionTypes.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import type { deselectAll } from '#common/elements/selectionActions.ts';
import {
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
  ELEMENTS_FORCE_REMOTE_DESELECT,
  ELEMENTS_SELECTED,
} from '#common/elements/selectionConstants.ts';
import type { userDisconnect } from '#common/users/userActions.ts';
import { USER_DISCONNECT, USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import type {
  ElementsDeselectedAction,
  ElementsSelectedAction,
  ForceRemoteDeselectAction,
} from '../element/selection/selectionActions.ts';
import type { userActivityClear, userActivityLoad } from '../user/userActions.ts';
import { USER_ACTIVITY_CLEAR, USER_ACTIVITY_LOAD } from '../user/userConstants.ts';
import type { socketDisconnect } from '../utils/socket/socketActions.ts';
import { SOCKET_DISCONNECT } from '../utils/socket/socketConstants.ts';

type MaybeUserId = string | null | undefined;

/** By element id: who holds it selected in another client. Null, like no entry, means nobody. */
type SelectedElementsState = ImMap<string, MapOf<{ userId: string | null }>>;

type ActivityLoadAction = ReturnType<typeof userActivityLoad>;

/** The service names what the sender's window lets go of: the same person may be writing in another one. */
type WindowRelease = (UserNavigateAction | ReturnType<typeof deselectAll>) & { ids?: readonly string[] };

type SelectedElementsAction = ActionFlags &
  (
    | ElementsSelectedAction
    | ElementsDeselectedAction
    | ForceRemoteDeselectAction
    | WindowRelease
    | ActivityLoadAction
    | ReturnType<typeof userDisconnect | typeof userActivityClear | typeof socketDisconnect>
  );

function setHolder(state: SelectedElementsState, ids: readonly string[], userId: MaybeUserId) {
  const entry = ImMap({ userId: userId ?? null });
  return state.merge(ids.map((id) => [id, entry]));
}

const filterHeld = (state: SelectedElementsState, ids: Iterable<string>, userId: MaybeUserId) =>
  [...ids].filter((id) => userId && state.get(id)?.get('userId') === userId);

const clearSelectedElementsForUser = (state: SelectedElementsState, userId: MaybeUserId) =>
  state.deleteAll(filterHeld(state, state.keys(), userId));

const clearSelectedElementsForWindow = (state: SelectedElementsState, userId: MaybeUserId, { ids }: WindowRelease) =>
  ids ? state.deleteAll(filterHeld(state, ids, userId)) : clearSelectedElementsForUser(state, userId);

function loadUserSelectedElements(state: SelectedElementsState, { users, disconnectedUserIds }: ActivityLoadAction) {
  return Object.values(users).reduce(
    (next, { _id, selectedElementIds }) =>
      setHolder(next, selectedElementIds ? selectedElementIds.split(',') : [], _id),
    [...Object.keys(users), ...disconnectedUserIds].reduce(clearSelectedElementsForUser, state),
  );
}

export function selectedElementsReducer(
  state: SelectedElementsState = ImMap(),
  action: SelectedElementsAction,
): SelectedElementsState {
  const senderId = getUserIdFromAction(action);

  switch (action.type) {
    case USER_NAVIGATE:
      return clearSelectedElementsForWindow(state, senderId, action);
    case USER_ACTIVITY_CLEAR:
      return clearSelectedElementsForUser(state, action.userId ?? senderId);
    case USER_ACTIVITY_LOAD:
      return action.remote ? state : loadUserSelectedElements(state, action);
    case ELEMENTS_FORCE_REMOTE_DESELECT:
      return action.remote ? state : state.deleteAll(filterHeld(state, action.ids, action.userId));
    case ELEMENTS_SELECTED:
      return action.remote ? setHolder(state, action.ids, senderId) : state;
    case ELEMENTS_DESELECTED:
      // Senders release only what is theirs: whoever loses an element lets go of it after the new holder has taken it.
      return action.remote ? setHolder(state, filterHeld(state, action.ids, senderId), null) : state;
    case ELEMENTS_DESELECT_ALL:
      return action.remote ? clearSelectedElementsForWindow(state, senderId, action) : state;
    case USER_DISCONNECT:
      return action.remote ? clearSelectedElementsForUser(state, senderId) : state;
    case SOCKET_DISCONNECT:
      // Nobody would tell when they let go. The next connection brings what is held then.
      return state.clear();
    default:
      return state;
  }
}
