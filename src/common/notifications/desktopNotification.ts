import type { MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { cutText } from '../utils/stringUtil.ts';
import { getNotificationBoardUrl } from './getNotificationBoardUrl.ts';
import { getNotificationMessage } from './notificationMessage.ts';
import type { Notification } from './notificationModel.ts';

export type DesktopNotification = {
  title: string;
  body: string;
  tag: string;
  /** The address to which a click leads. */
  url: string;
  /** Whether the notification is also shown to somebody who has the application before them. */
  isAwaited?: boolean;
};

/** A push service takes 4 kB at most, and a desktop shows less than this. */
const MAX_TITLE_LENGTH = 100;
const MAX_BODY_LENGTH = 400;

export function getDesktopNotification(
  notification: Notification,
  actorNames: string[],
  receiver: MaybeUser,
): DesktopNotification {
  const { boardTitle, statement, lines } = getNotificationMessage(notification, actorNames, receiver);
  return {
    title: cutText(boardTitle, MAX_TITLE_LENGTH),
    body: cutText([statement, ...lines].join('\n'), MAX_BODY_LENGTH),
    // The tag makes one of what several tabs and a push message tell.
    tag: `${notification._id} ${notification.timestamp}`,
    url: getNotificationBoardUrl(notification),
  };
}
