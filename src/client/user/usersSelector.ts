import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import type { StoredUser } from './storedUser.ts';

export const getUsers = (state: RootState) => state.get('users');

export const getUserFromUserIdSelector = (state: RootState, { userId }: { userId?: string }) =>
  userId ? getUsers(state).get(userId) : undefined;

export const getUsersByEmail = createShallowSelector(getUsers, (users) => {
  const usersByEmail: Record<string, StoredUser> = {};
  for (const user of users.values()) {
    const email = user.get('email');
    if (email) usersByEmail[email] = user;
  }
  return usersByEmail;
});
