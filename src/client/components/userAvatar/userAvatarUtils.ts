import type { CSSProperties } from 'react';
import {
  getGivenName,
  getUserCurrentBoardId,
  getUserEmail,
  getUserId,
  type MaybeUser,
  userHasImage,
} from '#common/users/utils/userPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { objectIdCreationSeconds } from '#common/utils/objectIdUtil.ts';
import { isGuest, isOnline } from '../../user/userUtil.ts';
import { getAttachmentPreviewUri, type MaybeAttachment } from '../images/attachmentUtils.ts';

export const AVATAR_TYPES = { GUEST: 'guest', IMAGE: 'image', INITIALS: 'initials' } as const;

const AVATAR_COLOR_COUNT = 8;

export function getAvatarType({ user, attachment }: { user?: MaybeUser; attachment?: MaybeAttachment }) {
  if (isGuest(user) || prop('isAnonymous', user)) return AVATAR_TYPES.GUEST;
  if (userHasImage(user) || getAttachmentPreviewUri(attachment)) return AVATAR_TYPES.IMAGE;
  return getUserEmail(user) && !getGivenName(user) ? AVATAR_TYPES.GUEST : AVATAR_TYPES.INITIALS;
}

export const getAvatarColorClass = (user: MaybeUser) =>
  `avatar-color-${(objectIdCreationSeconds(getUserId(user)) || 0) % AVATAR_COLOR_COUNT}`;

export const getAvatarStyle = (sizePx: number): CSSProperties & { '--avatar-size': string } => ({
  '--avatar-size': `${sizePx}px`,
});

/** Only the user's own record names a home board, and one is never marked as present oneself. */
export const isUserActiveOnCurrentBoard = (user: MaybeUser, boardId: string | null | undefined) =>
  !!boardId && isOnline(user) && getUserCurrentBoardId(user) === boardId && !prop('rootBoardId', user);

/** How many of the users have a place of their own. The count of the rest takes one, too. */
export function fitAvatars(userCount: number, places: number) {
  const limit = userCount > places ? places - 1 : userCount;
  return { limit, hiddenUserCount: userCount - limit };
}
