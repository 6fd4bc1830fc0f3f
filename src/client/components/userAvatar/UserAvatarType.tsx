/*
 * Picks what fills an avatar: a picture, initials or the guest icon. getAvatarType makes the
 * choice, and exactly one of the three is drawn. If a picture fails while rendering, the error
 * boundary puts the initials in its place, so the surrounding list stays up.
 */
import { getInitials } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { ErrorBoundary } from '../error/ErrorBoundary.tsx';
import { Icon } from '../icons/Icon.tsx';
import { AvatarImage, type AvatarImageProps } from '../images/AvatarImage.tsx';
import { AVATAR_TYPES, getAvatarColorClass, getAvatarType } from './userAvatarUtils.ts';

const GuestAvatar = () => (
  <div className="GuestAvatar">
    <Icon name="user-guest" />
  </div>
);

/**
 * Takes the full image props because it also serves as the boundary's ErrorRenderer, which is why
 * those props are spread onto the boundary.
 */
const Initials = ({ user }: AvatarImageProps) => <span className="initals">{getInitials(user)}</span>;

export function UserAvatarType(props: AvatarImageProps) {
  // UserAvatar asks the same function for its `has-image` class, so frame and contents agree on
  // the type.
  const type = getAvatarType(props);
  return (
    <div
      className={classNames(
        'avatar-contents',
        type === AVATAR_TYPES.INITIALS ? getAvatarColorClass(props.user) : undefined,
      )}
    >
      {type === AVATAR_TYPES.IMAGE && (
        // Faces stand everywhere: one with a damaged picture must not take down what is around it.
        <ErrorBoundary<AvatarImageProps> {...props} doNotReport ErrorRenderer={Initials}>
          <AvatarImage {...props} />
        </ErrorBoundary>
      )}
      {type === AVATAR_TYPES.INITIALS && <Initials {...props} />}
      {type === AVATAR_TYPES.GUEST && <GuestAvatar />}
    </div>
  );
}
