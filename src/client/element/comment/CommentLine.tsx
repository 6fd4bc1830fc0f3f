import type { MouseEventHandler, ReactNode } from 'react';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import type { MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { UserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { classNames } from '../../utils/classNames.ts';

type CommentLineProps = {
  user: MaybeUser;
  className?: string;
  active?: boolean;
  onDoubleClick?: MouseEventHandler;
  children: ReactNode;
};

export const CommentLine = ({ user, className, active, onDoubleClick, children }: CommentLineProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: the double click is a shortcut to the "Edit" button
  <div className={classNames('CommentLine', className)} onDoubleClick={onDoubleClick}>
    <div className="avatar">
      <UserAvatar user={user} size={AVATAR_SIZES.SMALL} active={active} />
    </div>
    <div className="details">{children}</div>
  </div>
);
