/*
 * Draws the round frame of a user's face: its size, state classes, accessible name and optional
 * live icon. The contents are left to UserAvatarType. UserAvatar adds refetching and memoisation
 * on top of SimpleUserAvatar, which can be used alone where no request is wanted.
 */
import { memo } from 'react';
import { getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { useUserRefetch } from '../../user/fetchUsers/useUserRefetch.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import type { AvatarImageProps } from '../images/AvatarImage.tsx';
import { UserAvatarType } from './UserAvatarType.tsx';
import { type AvatarSizeProps, useAvatarSizePx } from './useAvatarSizePx.ts';
import { AVATAR_TYPES, getAvatarStyle, getAvatarType } from './userAvatarUtils.ts';
import './UserAvatar.scss';

/**
 * The pixel size is left out because it is worked out here from `size` and `gridSize`.
 */
type UserAvatarProps = Omit<AvatarImageProps, 'sizePx'> &
  AvatarSizeProps & { active?: boolean; activeIndicator?: boolean };

/**
 * `active` only sets a class, while `activeIndicator` adds the icon; neither implies the other.
 */
export function SimpleUserAvatar({ active, activeIndicator, ...props }: UserAvatarProps) {
  const sizePx = useAvatarSizePx(props);
  return (
    <div
      className={classNames('UserAvatar', { active, 'has-image': getAvatarType(props) === AVATAR_TYPES.IMAGE })}
      style={getAvatarStyle(sizePx)}
      role="img"
      aria-label={getDisplayName(props.user)}
    >
      <UserAvatarType {...props} sizePx={sizePx} />
      {activeIndicator && <Icon name="notification-live" />}
    </div>
  );
}

/** Draws a user, and asks again for one whose record could not be fetched. */
export const UserAvatar = memo(function UserAvatar(props: UserAvatarProps) {
  // The refetch hook sits outside the drawing, so SimpleUserAvatar depends on nothing but its
  // props and the grid size.
  useUserRefetch(getUserId(props.user));
  return <SimpleUserAvatar {...props} />;
});
