/*
 * Draws a short row of overlapping avatars, each with a tooltip naming its user, after an optional
 * bubble for those left out. The caller decides both how many avatars fit and which number the
 * bubble bears; fitAvatars gives a matching pair, for instance a limit of 2 and a count of 3 for
 * five users in three places.
 */
import { memo } from 'react';
import { getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { TooltipSource } from '../tooltips/TooltipSource.tsx';
import { UserAvatar } from './UserAvatar.tsx';
import { UserAvatarCount } from './UserAvatarCount.tsx';
import type { AvatarSizeProps } from './useAvatarSizePx.ts';
import { isUserActiveOnCurrentBoard } from './userAvatarUtils.ts';

type UserAvatarGroupProps = AvatarSizeProps & {
  users?: Iterable<object>;
  className?: string;
  /**
   * Consulted only for users whose record has no `isActiveOnCurrentBoard`. A value of false there
   * counts as an answer and is not overruled. Without a board id, nobody is marked by the
   * comparison.
   */
  currentBoardId?: string | null;
  limit?: number;
  /** The number in the bubble. The group does not count by itself. */
  hiddenUserCount?: number;
  tooltipEnabled?: boolean;
  tooltipDelay?: number;
  /**
   * Called during rendering, once for each avatar drawn, so it should be cheap and free of side
   * effects.
   */
  getTooltipOffset?: () => number;
};

/** The avatars are drawn from last to first, so that the first user lies on top. */
export const UserAvatarGroup = memo(function UserAvatarGroup(props: UserAvatarGroupProps) {
  const { users = [], size, gridSize, className, currentBoardId, limit = 2, hiddenUserCount = 0 } = props;
  const { tooltipEnabled = true, tooltipDelay = 700, getTooltipOffset } = props;
  // An iterable may have no length and may be readable only once, so it is copied before it is
  // counted and cut.
  const allUsers = [...users];
  // With no users the bubble is left out too, whatever `hiddenUserCount` says.
  if (allUsers.length === 0) return null;

  // The list is cut before it is turned round: users A, B and C with a limit of 2 are drawn as B,
  // A. The other way round, the first user would be the one to drop out.
  return (
    <div className={classNames('UserAvatarGroup', className)}>
      {hiddenUserCount > 0 && (
        <div className="TooltipSource">
          <div className="avatar-container">
            <UserAvatarCount hiddenUserCount={hiddenUserCount} size={size} gridSize={gridSize} />
          </div>
        </div>
      )}
      {allUsers
        .slice(0, limit)
        .reverse()
        .map((user, index) => (
          <TooltipSource
            key={getUserId(user) ?? index}
            enabled={tooltipEnabled}
            tooltipText={getDisplayName(user)}
            distance={10}
            offset={getTooltipOffset?.() ?? 0}
            delay={tooltipDelay}
            pollPosition
            triggerOnMouseEnter
          >
            <div className="avatar-container">
              <UserAvatar
                user={user}
                size={size}
                gridSize={gridSize}
                active={
                  prop<boolean>('isActiveOnCurrentBoard', user) ?? isUserActiveOnCurrentBoard(user, currentBoardId)
                }
              />
            </div>
          </TooltipSource>
        ))}
    </div>
  );
});
