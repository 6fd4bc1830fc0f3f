import { getInitials } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import { AvatarImage, type AvatarImageProps } from '../images/AvatarImage.tsx';
import { AVATAR_TYPES, getAvatarColorClass, getAvatarType } from './userAvatarUtils.ts';

const GuestAvatar = () => (
  <div className="GuestAvatar">
    <Icon name="user-guest" />
  </div>
);

export function UserAvatarType(props: AvatarImageProps) {
  const type = getAvatarType(props);
  return (
    <div
      className={classNames(
        'avatar-contents',
        type === AVATAR_TYPES.INITIALS ? getAvatarColorClass(props.user) : undefined,
      )}
    >
      {type === AVATAR_TYPES.IMAGE && <AvatarImage {...props} />}
      {type === AVATAR_TYPES.INITIALS && <span className="initals">{getInitials(props.user)}</span>}
      {type === AVATAR_TYPES.GUEST && <GuestAvatar />}
    </div>
  );
}
