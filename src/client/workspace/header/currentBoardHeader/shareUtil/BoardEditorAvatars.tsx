import { UserAvatarGroup } from '#client/components/userAvatar/UserAvatarGroup.tsx';
import { fitAvatars } from '#client/components/userAvatar/userAvatarUtils.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useMouseHoverEnabledProperty } from '#client/utils/react/useMouseHoverEnabledProperty.ts';

const DEFAULT_AVATAR_LIMIT = 5;
const AVATAR_SIZE = 28;
const TOOLTIP_DELAY = 100;
/** A pointer on its way past calls up no names. */
const HOVER_DELAY = 300;

type BoardEditorAvatarsProps = { users: readonly object[]; userAvatarLimit?: number; className?: string };

export function BoardEditorAvatars({
  users,
  userAvatarLimit = DEFAULT_AVATAR_LIMIT,
  className,
}: BoardEditorAvatarsProps) {
  const [isHovered, onMouseEnter, onMouseLeave] = useMouseHoverEnabledProperty(HOVER_DELAY);
  if (users.length === 0) return null;

  const isReady = isHovered || users.length === 1;

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only the names of the people show on hover
    <div
      className={classNames('BoardEditorAvatars', className, { 'pointer-ready': isReady })}
      onMouseEnter={onMouseEnter}
      onMouseLeave={onMouseLeave}
    >
      <UserAvatarGroup
        className="user-avatar-group-container"
        users={users}
        {...fitAvatars(users.length, userAvatarLimit)}
        size={AVATAR_SIZE}
        tooltipDelay={TOOLTIP_DELAY}
      />
    </div>
  );
}
