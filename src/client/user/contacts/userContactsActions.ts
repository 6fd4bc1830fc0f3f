import { USER_CONTACTS_TRACK_USER_IDS } from './userContactsConstants.ts';

export const userContactsTrackUserIds = (userIds: readonly string[]) =>
  ({ type: USER_CONTACTS_TRACK_USER_IDS, userIds }) as const;
