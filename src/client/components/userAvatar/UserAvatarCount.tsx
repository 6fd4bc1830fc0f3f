/*
 * Draws the bubble for users who are not shown, in the frame and size of an avatar.
 */
import { type AvatarSizeProps, useAvatarSizePx } from './useAvatarSizePx.ts';
import { getAvatarStyle } from './userAvatarUtils.ts';
import './UserAvatar.scss';

/**
 * Keeps the text to two digits: 150 hidden users are shown as +99.
 */
const MAX_AVATAR_COUNT = 99;

export const UserAvatarCount = ({ hiddenUserCount, ...size }: AvatarSizeProps & { hiddenUserCount: number }) => (
  <div className="UserAvatar UserAvatarCount" style={getAvatarStyle(useAvatarSizePx(size))}>
    <div className="avatar-contents">
      <span className="user-count">+{Math.min(hiddenUserCount, MAX_AVATAR_COUNT)}</span>
    </div>
  </div>
);
