import { getUserContacts, getUserContactsQuorvineUsers } from '#client/user/contacts/userContactsSelector.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { CandidateSources } from './filterUserSuggestions.ts';

const getContactUsers = createShallowSelector(getUserContactsQuorvineUsers, (users) => [...users.values()]);
const getAddressBook = createShallowSelector(getUserContacts, (contacts) => contacts.toArray());

/** The people whom a `UserSelectionInput` may offer, as its props. The field ranks them by what is typed. */
export const getCandidateSources = createShallowSelector(
  getContactUsers,
  getAddressBook,
  (users, contacts): CandidateSources => ({ users, contacts }),
);
