import { pick } from 'es-toolkit';
import {
  type UserUpdate,
  updateUser,
  userNotificationsChecked,
  userQuickNotesChecked,
} from '#common/users/userActions.ts';
import { USER_EDITABLE_FIELDS } from '#common/users/userConstants.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getServiceTime } from '../utils/services/http/serviceClock.ts';
import {
  CURRENT_USER_INCREMENT_TICK,
  CURRENT_USER_REPLACE_CLIENT_ID,
  CURRENT_USER_SET,
} from './currentUserConstants.ts';
import { getCurrentUserId } from './currentUserSelector.ts';

export const setCurrentUser = (user: UserRecord) => ({ type: CURRENT_USER_SET, user }) as const;

export const incrementClientTick = (count: number) => ({ type: CURRENT_USER_INCREMENT_TICK, count }) as const;

/** For a page that has one of the `foreignIds`, under which somebody else makes elements by now. */
export const replaceClientId = (foreignIds: string[], clientId: string) =>
  ({ type: CURRENT_USER_REPLACE_CLIENT_ID, foreignIds, clientId }) as const;

export type CurrentUserAction = ReturnType<typeof setCurrentUser | typeof incrementClientTick | typeof replaceClientId>;

/** A change that is to be saved loses the fields that the service would not take, so that both keep the same record. */
export const updateCurrentUser =
  ({ changes, personal, sync = true }: Omit<UserUpdate, 'userId'>): AppThunk =>
  (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    dispatch(updateUser({ userId, changes: sync ? pick(changes, USER_EDITABLE_FIELDS) : changes, personal, sync }));
  };

export const markNotificationsChecked = (): AppThunk => (dispatch, getState) => {
  dispatch(userNotificationsChecked(getCurrentUserId(getState()), getServiceTime()));
};

export const markQuickNotesChecked = (): AppThunk => (dispatch, getState) => {
  dispatch(userQuickNotesChecked(getCurrentUserId(getState()), getServiceTime()));
};
