import type { ReactNode } from 'react';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import type { IconName } from '../../../../../components/icons/iconSets.ts';
import { UserAvatarGroup } from '../../../../../components/userAvatar/UserAvatarGroup.tsx';
import { getFirstName } from '../../../../../user/userUtil.ts';

export const NotificationFigureUser = ({ actors, icon }: { actors: object[]; icon?: IconName }) => (
  <>
    <UserAvatarGroup users={actors} size={AVATAR_SIZES.REGULAR} />
    {icon && (
      <div className="overlay-icon">
        <Icon name={icon} />
      </div>
    )}
  </>
);

export const NotificationFigureReminder = () => <Icon name="notification-reminder-clock" />;

export const UserNames = ({ users }: { users: object[] }) => (
  <b className="UserNames">{formatNameList(users.map((user) => getFirstName(user, 'Someone'))) || 'Someone'}</b>
);

type BaseNotificationEntryProps = { figure: ReactNode; time: ReactNode; children: ReactNode };

export const BaseNotificationEntry = ({ figure, time, children }: BaseNotificationEntryProps) => (
  <div className="BaseNotificationEntry">
    <div className="notification-figure">{figure}</div>
    <div className="notification-details">{children}</div>
    <div className="notification-time">{time}</div>
  </div>
);
