import { getUserEmail, isRegisteredUser } from '#common/users/utils/userPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getUsers } from '../usersSelector.ts';
import { getQuorvineUserId } from './userContactsUtils.ts';

export const getUserContacts = (state: RootState) => state.get('app').get('userContacts').get('contacts');

export const getUserContactsQuorvineUserIds = (state: RootState) => state.get('app').get('userContacts').get('userIds');

/** Of two contacts with one key the later wins. */
const createContactIndex = (getKey: (contact: object) => string | undefined) =>
  createShallowSelector(getUserContacts, (contacts) => {
    const index: Record<string, object> = {};
    for (const contact of contacts) {
      const key = getKey(contact);
      if (key) index[key] = contact;
    }
    return index;
  });

export const getUserContactsByEmail = createContactIndex((contact) => getUserEmail(contact)?.toLowerCase());
export const getUserContactsByQuorvineId = createContactIndex((contact) => getQuorvineUserId(contact));

export const getUserContactsQuorvineUsers = createShallowSelector(
  getUserContactsQuorvineUserIds,
  getUsers,
  (ids, users) => users.filter((_user, id) => ids.includes(id)),
);

export const getRegisteredContacts = createShallowSelector(getUserContactsQuorvineUsers, (users) =>
  users.filter((user) => isRegisteredUser(user)),
);
