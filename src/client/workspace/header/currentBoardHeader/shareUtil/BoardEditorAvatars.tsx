import { UserAvatarGroup } from '../../../../components/userAvatar/UserAvatarGroup.tsx';
import { classNames } from '../../../../utils/classNames.ts';

const DEFAULT_AVATAR_LIMIT = 5;
const AVATAR_SIZE = 28;
const TOOLTIP_DELAY = 100;

type BoardEditorAvatarsProps = { users: readonly object[]; userAvatarLimit?: number; className?: string };

export function BoardEditorAvatars({
  users,
  userAvatarLimit = DEFAULT_AVATAR_LIMIT,
  className,
}: BoardEditorAvatarsProps) {
  // The count of the rest takes a place of its own.
  const shownCount = users.length > userAvatarLimit ? userAvatarLimit - 1 : users.length;

  return (
    <UserAvatarGroup
      className={classNames('BoardEditorAvatars user-avatar-group-container', className)}
      users={users}
      limit={shownCount}
      hiddenUserCount={users.length - shownCount}
      size={AVATAR_SIZE}
      tooltipDelay={TOOLTIP_DELAY}
    />
  );
}
