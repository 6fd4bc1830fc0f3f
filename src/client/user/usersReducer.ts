import { compact } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import type { ActionFlags } from '#common/actions/actionTypes.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import type { CommentsLoadAction } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_LOAD, COMMENTS_TYPING_PING } from '#common/comments/commentConstants.ts';
import { ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { ELEMENTS_DESELECTED, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import {
  USER_ACTIVITY_HEARTBEAT,
  USER_CONNECT,
  USER_DISCONNECT,
  USER_NAVIGATE,
  USER_SET,
  USER_UPDATE,
} from '#common/users/userConstants.ts';
import { logger } from '../logger/logger.ts';
import { CURRENT_USER_SET } from './currentUserConstants.ts';
import { mergeDeeply, type StoredUser } from './storedUser.ts';
import type { UsersAction } from './userActions.ts';
import { TRACK_USERS, USER_ACTIVITY_LOAD, USERS_LOAD } from './userConstants.ts';
import { disconnectUser, type UserEntryAction, userReducer } from './userReducer.ts';

export type UsersState = ImMap<string, StoredUser>;

type CommentsAction = CommentsLoadAction | { type: typeof COMMENTS_ADD | typeof COMMENTS_TYPING_PING };

const track = (users: UsersState, userIds: readonly string[]) =>
  mergeDeeply(users, Object.fromEntries(userIds.map((_id) => [_id, { _id }])));

function updateEntry(users: UsersState, action: UserEntryAction & ActionFlags): UsersState {
  const userId = getUserIdFromAction(action);
  if (userId) return users.update(userId, (user) => userReducer(user, action));

  logger.warn('User action does not contain a user ID', action);
  return users;
}

export function usersReducer(
  state: UsersState = ImMap(),
  action: (UsersAction | UserEntryAction | CommentsAction) & ActionFlags,
): UsersState {
  switch (action.type) {
    case USERS_LOAD:
      return mergeDeeply(state, action.users);
    case USER_ACTIVITY_LOAD:
      return action.disconnectedUserIds.reduce(
        (users, userId) => users.update(userId, disconnectUser),
        mergeDeeply(state, action.users),
      );
    case TRACK_USERS:
      return track(state, action.userIds);
    case COMMENTS_LOAD:
      return track(
        state,
        Object.values(action.comments).map((comment) => comment.userId),
      );
    case COMMENTS_ADD:
    case COMMENTS_TYPING_PING:
      return action.remote ? track(state, compact([getUserIdFromAction(action)])) : state;
    case USER_SET:
    case USER_UPDATE:
    case CURRENT_USER_SET:
    case USER_NAVIGATE:
      return updateEntry(state, action);
    case ELEMENT_MOVE_MULTI:
    case ELEMENT_UPDATE:
    case ELEMENTS_SELECTED:
    case ELEMENTS_DESELECTED:
    case USER_CONNECT:
    case USER_DISCONNECT:
    case USER_ACTIVITY_HEARTBEAT:
      return action.remote ? updateEntry(state, action) : state;
    default:
      return state;
  }
}
