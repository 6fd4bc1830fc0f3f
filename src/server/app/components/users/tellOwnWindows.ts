import { USER_UPDATE } from '#common/users/userConstants.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { StoredUser } from './userStore.ts';

/** Tells the user's windows of a change of their record that none of them has sent. */
export const tellOwnWindows = ({ publisher }: ServiceContext, userId: string, changes: Partial<StoredUser>) =>
  publisher.publish([getPersonalUserChannel(userId)], { type: USER_UPDATE, userId, changes, personal: true });
