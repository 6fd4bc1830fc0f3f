import { fromJS, Map as ImMap, type MapOf } from 'immutable';
import type { UserRecord } from '#common/users/userModel.ts';
import { LOGOUT, USER_LOCAL_STORAGE_TOKEN_KEY } from '../auth/authConstants.ts';
import type { LogoutAction } from '../auth/authUtils.ts';
import { localStorageService } from '../utils/services/localStorage/localStorage.ts';
import type { CurrentUserAction } from './currentUserActions.ts';
import { CURRENT_USER_SET, GUEST_USER_ID, NULL_CLIENT_ID } from './currentUserConstants.ts';

/** These are persistent maps and lists in the store; read them with `propIn`. */
type NestedField = 'name' | 'flags' | 'experiments' | 'settings';

type CurrentUserFields = Omit<UserRecord, NestedField> &
  Partial<Record<NestedField, unknown>> & {
    isGuest: boolean;
    authenticated: boolean;
    fetched: boolean;
    /** The `lastViewedBoard` with which the record arrived; later navigation leaves it alone. */
    initialisationLastViewedBoardId?: string;
  };

export type CurrentUserState = MapOf<CurrentUserFields>;

const guest: CurrentUserState = ImMap<CurrentUserFields>({
  _id: GUEST_USER_ID,
  // With a stored token the user is signed in, and only the record is still to come.
  isGuest: !localStorageService.getItem(USER_LOCAL_STORAGE_TOKEN_KEY),
  authenticated: false,
  fetched: false,
  clientId: NULL_CLIENT_ID,
  clientTick: 0,
});

const signedIn = (user: UserRecord) =>
  fromJS({
    initialisationLastViewedBoardId: user.lastViewedBoard,
    ...user,
    isGuest: false,
    authenticated: true,
    fetched: true,
  }) as unknown as CurrentUserState;

export function currentUserReducer(
  state: CurrentUserState = guest,
  action: CurrentUserAction | LogoutAction,
): CurrentUserState {
  switch (action.type) {
    case CURRENT_USER_SET:
      return signedIn(action.user);
    case LOGOUT:
      return guest.set('isGuest', true);
    default:
      return state;
  }
}
