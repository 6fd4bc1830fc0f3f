import { Fragment, type ReactNode } from 'react';
import { EmojiImage } from '#client/components/emoji/EmojiImage.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { UserAvatarGroup } from '#client/components/userAvatar/UserAvatarGroup.tsx';
import { getFirstName } from '#client/user/userUtil.ts';
import { classNames } from '#client/utils/classNames.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';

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

export const NotificationFigureReminder = () => (
  <div className="NotificationFigureReminder">
    <Icon name="clock" />
  </div>
);

export const UserNames = ({ users }: { users: object[] }) => (
  <b className="UserNames">{formatNameList(users.map((user) => getFirstName(user, 'Someone'))) || 'Someone'}</b>
);

/** Emoji are shown as pictures: some of them are small and black as text. */
export const EmojiCodesList = ({ emojiCodes = [] }: { emojiCodes?: string[] }) => (
  <span className="EmojiCodesList">
    {emojiCodes.map((emojiCode, index) => (
      <Fragment key={emojiCode}>
        <EmojiImage emojiCode={emojiCode} />
        {index < emojiCodes.length - 1 && (index === emojiCodes.length - 2 ? ' and ' : ', ')}
      </Fragment>
    ))}
  </span>
);

type BaseNotificationEntryProps = { className?: string; figure: ReactNode; time: ReactNode; children: ReactNode };

export const BaseNotificationEntry = ({ className, figure, time, children }: BaseNotificationEntryProps) => (
  <div className={classNames('BaseNotificationEntry', className)}>
    <div className="notification-figure">{figure}</div>
    <div className="notification-body notification-details">{children}</div>
    <div className="notification-time">{time}</div>
  </div>
);
