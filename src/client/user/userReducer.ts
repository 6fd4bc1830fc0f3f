import { Map as ImMap } from 'immutable';
import type { ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ELEMENTS_DESELECTED, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import type { UserAction } from '#common/users/userActions.ts';
import {
  USER_DISCONNECT,
  USER_NAVIGATE,
  USER_ONLINE_STATUSES,
  USER_SET,
  USER_UPDATE,
} from '#common/users/userConstants.ts';
import type { CurrentUserAction } from './currentUserActions.ts';
import { CURRENT_USER_SET } from './currentUserConstants.ts';
import { mergeDeeply, type StoredUser } from './storedUser.ts';

const { CONNECTED, DISCONNECTED } = USER_ONLINE_STATUSES;

type ElementActivityAction = {
  type: typeof ELEMENT_MOVE_MULTI | typeof ELEMENT_UPDATE | typeof ELEMENTS_SELECTED | typeof ELEMENTS_DESELECTED;
  timestamp?: number;
};

export type UserEntryAction = UserAction | Extract<CurrentUserAction, { user: unknown }> | ElementActivityAction;

const initialEntry = ImMap({ currentBoardId: null, timestamp: null, selectedElementIds: null }) as StoredUser;

export const disconnectUser = (user = initialEntry) =>
  user.set('onlineStatus', DISCONNECTED).set('selectedElementIds', null);

const markActive = (user: StoredUser, timestamp = user.get('timestamp')) =>
  user.set('onlineStatus', CONNECTED).set('timestamp', timestamp);

/** Gets only the actions of, or about, this one user. Whatever else the user does is a sign of life. */
export function userReducer(user: StoredUser = initialEntry, action: UserEntryAction): StoredUser {
  switch (action.type) {
    case USER_UPDATE:
      return mergeDeeply(user, action.changes);
    case USER_SET:
    case CURRENT_USER_SET:
      return mergeDeeply(user, { ...action.user, onlineStatus: CONNECTED, authenticated: true, fetched: true });
    case USER_NAVIGATE:
      return markActive(user, action.timestamp).set('currentBoardId', action.newBoardId);
    case USER_DISCONNECT:
      return disconnectUser(user);
    default:
      return markActive(user, 'timestamp' in action ? action.timestamp : undefined);
  }
}
