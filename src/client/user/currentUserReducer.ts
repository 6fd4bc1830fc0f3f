import { fromJS, Map as ImMap, type MapOf } from 'immutable';
import { LOGOUT } from '#common/auth/authConstants.ts';
import type { UserAction } from '#common/users/userActions.ts';
import {
  USER_ENABLE_EXPERIMENT,
  USER_NAVIGATE,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
  USER_SET,
  USER_UPDATE,
} from '#common/users/userConstants.ts';
import type { UserChanges, UserRecord, UserSettings } from '#common/users/userModel.ts';
import { getUserExperiments } from '#common/users/utils/userPropertyUtils.ts';
import { asShallowObject } from '#common/utils/immutableHelper.ts';
import { LOGIN_SUCCESS, REGISTER_SUCCESS } from '../auth/authConstants.ts';
import { getCurrentUserToken } from '../auth/authService.ts';
import type { LogoutAction, SignInSuccessAction } from '../auth/authUtils.ts';
import type { CurrentUserAction } from './currentUserActions.ts';
import { CURRENT_USER_SET, GUEST_USER_ID, NULL_CLIENT_ID } from './currentUserConstants.ts';
import { mergeDeeply, type StoredUserFields } from './storedUser.ts';

type CurrentUserFields = StoredUserFields & {
  isGuest: boolean;
  authenticated: boolean;
  fetched: boolean;
  /** The `lastViewedBoard` with which the record arrived; later navigation leaves it alone. */
  initialisationLastViewedBoardId?: string;
};

type CurrentUserState = MapOf<CurrentUserFields>;

const createGuest = (): CurrentUserState =>
  ImMap<CurrentUserFields>({
    _id: GUEST_USER_ID,
    // With a token the user is signed in, and only the record is still to come.
    isGuest: !getCurrentUserToken(),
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

/** Every field is replaced whole, except `settings`, which is changed key by key. */
function withChanges(state: CurrentUserState, changes: UserChanges = {}): CurrentUserState {
  const heldSettings = asShallowObject<UserSettings | undefined>(state.get('settings'));
  const fields = changes.settings ? { ...changes, settings: { ...heldSettings, ...changes.settings } } : changes;
  return state.merge(fromJS(fields)) as unknown as CurrentUserState;
}

const withExperiment = (state: CurrentUserState, name: string) =>
  mergeDeeply(state, { experiments: [...getUserExperiments(state), name], flags: { [name]: true } });

export function currentUserReducer(
  state: CurrentUserState = createGuest(),
  action: CurrentUserAction | UserAction | SignInSuccessAction | LogoutAction,
): CurrentUserState {
  switch (action.type) {
    case CURRENT_USER_SET:
    case USER_SET:
      return signedIn(action.user);
    case USER_UPDATE:
      return action.userId === state.get('_id') ? withChanges(state, action.changes) : state;
    case USER_ENABLE_EXPERIMENT:
      return action.userId === state.get('_id') ? withExperiment(state, action.experimentName) : state;
    case USER_NOTIFICATIONS_CHECKED:
      return state.set('lastCheckedNotifications', action.timestamp);
    case USER_QUICK_NOTES_CHECKED:
      return state.set('lastCheckedQuickNotes', action.timestamp);
    case USER_NAVIGATE:
      return action.persist ? state.set('lastViewedBoard', action.newBoardId) : state;
    case LOGIN_SUCCESS:
    case REGISTER_SUCCESS:
      return state.set('isGuest', false);
    case LOGOUT:
      return createGuest().set('isGuest', true);
    default:
      return state;
  }
}
