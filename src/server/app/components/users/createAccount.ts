import { ROOT_BOARD_TITLES, RootBoardType } from '#common/boards/boardConstants.ts';
import { objectConstructorFn as constructBoard } from '#common/boards/index.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import {
  ALL_COMMUNICATION,
  COMMUNICATION_PREFERENCES,
  SYSTEM_USER_ID,
  USER_ROLES,
} from '#common/users/userConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import { createObjectId } from '../ids/idSource.ts';
import type { StoredUser } from './userStore.ts';

export type NewAccount = Pick<StoredUser, 'education' | 'onboarding' | 'acquisition'> & {
  email: string;
  givenName: string;
  familyName: string;
  subscribeToProductUpdates: boolean;
};

function createRootBoard({ ids, elements }: Stores, userId: string, rootBoardType: RootBoardType) {
  const _id = ids.nextElementId();
  const board = constructBoard({
    content: { title: ROOT_BOARD_TITLES[rootBoardType] },
    meta: { rootBoardType, creator: SYSTEM_USER_ID, modifiedBy: SYSTEM_USER_ID, createdTime: Date.now() },
    acl: { [userId]: PERMISSION_VALUES.OWNER },
  });
  elements.save({ ...board, _id });
  return _id;
}

export function ensureSystemUser({ users }: Pick<Stores, 'users'>) {
  if (!users.get(SYSTEM_USER_ID)) users.add({ _id: SYSTEM_USER_ID, name: { displayName: APP_NAME } });
}

/** The record of an invited person becomes the account, and with its id come the rights that were given to it. */
export function createAccount(stores: Stores, account: NewAccount, passwordHash: string, invited?: StoredUser) {
  const { givenName, familyName, subscribeToProductUpdates, ...fields } = account;
  const _id = invited?._id ?? createObjectId();
  const preferences = ALL_COMMUNICATION & ~(subscribeToProductUpdates ? 0 : COMMUNICATION_PREFERENCES.PRODUCT_UPDATES);

  return stores.db.transaction(() => {
    const user: StoredUser = {
      _id,
      ...fields,
      name: { displayName: `${givenName} ${familyName}`.trim(), givenName, familyName },
      role: USER_ROLES.USER,
      isRegistered: true,
      isInvited: false,
      isEmailVerified: invited?.email === account.email,
      hasPassword: true,
      flags: {},
      settings: { emailPreferences: preferences, pushPreferences: preferences },
      segments: [],
      userSegment: null,
      usedPlatforms: [],
      rootBoardId: createRootBoard(stores, _id, RootBoardType.WORKSPACE),
      templateRootId: createRootBoard(stores, _id, RootBoardType.TEMPLATES),
      quickNotesRootId: createRootBoard(stores, _id, RootBoardType.QUICK_NOTES),
      sharedRootId: createRootBoard(stores, _id, RootBoardType.SHARED),
      archiveRootId: createRootBoard(stores, _id, RootBoardType.ARCHIVE),
      favouriteBoardsRootId: createRootBoard(stores, _id, RootBoardType.FAVOURITES),
    };
    if (invited) stores.users.update(_id, user);
    else stores.users.add(user);
    stores.users.setPasswordHash(_id, passwordHash);
    return user;
  });
}
