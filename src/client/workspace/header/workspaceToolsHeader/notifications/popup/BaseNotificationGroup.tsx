/*
 * Lays out a notification group for the variants that supply its figure, text, actions and url.
 * The head and each entry are separate links that share one onClick. Whether there is a url
 * decides for the whole group: without it, head and entries all become plain divs.
 */
import type { ReactNode } from 'react';
import type { NotificationGroupRecord } from '#client/notifications/notificationGroupsSelector.ts';
import { Link, type LinkProps } from '#client/routing/Link.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { getNotificationBoardUrl } from '#common/notifications/getNotificationBoardUrl.ts';
import { NotificationListEntry } from './NotificationListEntry.tsx';
import { getNotificationEntries } from './notificationEntries.ts';

export type NotificationGroupProps = { group: NotificationGroupRecord; isNew: boolean };

/** A board that the user can no longer open leads nowhere. */
const MaybeLink = ({
  to,
  onClick,
  ...props
}: Pick<LinkProps, 'className' | 'children' | 'onClick'> & { to?: string }) =>
  to ? <Link to={to} onClick={onClick} {...props} /> : <div {...props} />;

type BaseNotificationGroupProps = NotificationGroupProps & {
  className: string;
  figure?: ReactNode;
  text?: ReactNode;
  actions?: ReactNode;
  /**
   * Target of the head, and the switch for the entries' own links as well.
   */
  url?: string;
  /**
   * Runs on a click on the head or on an entry, but is dropped when there is no url.
   */
  onClick?: () => void;
};

/**
 * An entry that lists viewed boards leads to the group's url, as it speaks of several boards;
 * another entry leads to the address of its own notification. Actions are placed outside the
 * links, so using them does not navigate.
 */
export function BaseNotificationGroup(props: BaseNotificationGroupProps) {
  const { group, isNew, className, figure, text, actions, url, onClick } = props;
  return (
    <li className={classNames('NotificationGroup BaseNotificationGroup', className)}>
      <MaybeLink className="group-section" to={url} onClick={onClick}>
        {figure && <div className="group-figure">{figure}</div>}
        <div className="group-text">{text}</div>
        <div className={classNames('indicator', { new: isNew, unseen: group.isUnseen })} />
      </MaybeLink>
      <div className="notifications-list">
        {getNotificationEntries(group).map(({ notification, viewedBoards }) => (
          <MaybeLink
            key={notification._id}
            className="group-entry"
            to={url && (viewedBoards ? url : getNotificationBoardUrl(notification))}
            onClick={onClick}
          >
            <NotificationListEntry notification={notification} viewedBoards={viewedBoards} groupId={group.id} />
          </MaybeLink>
        ))}
      </div>
      {actions}
    </li>
  );
}
