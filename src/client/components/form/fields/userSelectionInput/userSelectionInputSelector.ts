import { getUserContacts, getUserContactsQuorvineUsers } from '#client/user/contacts/userContactsSelector.ts';
import { getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { CandidateSources } from './filterUserSuggestions.ts';

/** Whoever has only come by a link can be invited by their address alone, and that is not shown. */
const canBePicked = (user: object) => Boolean(getUserEmail(user) || prop<number>('shareCount', user));

const getContactUsers = createShallowSelector(getUserContactsQuorvineUsers, (users) =>
  [...users.values()].filter(canBePicked),
);
const getAddressBook = createShallowSelector(getUserContacts, (contacts) => contacts.toArray());

/** The people whom a `UserSelectionInput` may offer, as its props. The field ranks them by what is typed. */
export const getCandidateSources = createShallowSelector(
  getContactUsers,
  getAddressBook,
  (users, contacts): CandidateSources => ({ users, contacts }),
);
