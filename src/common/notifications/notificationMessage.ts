import { compact } from 'es-toolkit';
import { COMMUNICATION_PREFERENCES } from '../users/userConstants.ts';
import type { MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { formatNameList } from '../utils/stringUtil.ts';
import { NotificationType } from './notificationConstants.ts';
import { getElementChangeGroups } from './notificationEntryElementChangeUtils.ts';
import type { Notification } from './notificationModel.ts';
import { getNotificationReminderDueDateTextAlignedToUsersTimezone } from './notificationReminderUtils.ts';
import { describeNotification } from './notificationTexts.ts';

/** The kinds that are also told outside the application, each with the setting that switches it. */
export const COMMUNICATION_CATEGORIES: Record<NotificationType, number | null> = {
  MENTION: COMMUNICATION_PREFERENCES.MENTIONS,
  COMMENT: COMMUNICATION_PREFERENCES.COMMENTS,
  ASSIGNMENT: COMMUNICATION_PREFERENCES.ASSIGNMENTS,
  SHARE: COMMUNICATION_PREFERENCES.SHARED_BOARDS,
  SHARE_REMINDER: COMMUNICATION_PREFERENCES.SHARED_BOARDS,
  BOARD_TASKS_REMINDER: COMMUNICATION_PREFERENCES.REMINDERS,
  REACTION: null,
  UNSHARE: null,
  BOARD_VIEW: null,
  BOARD_UPDATE: null,
  BOARD_TASKS_UPDATE: null,
  NEW_TEMPLATE: null,
};

/** A notification in plain words, for a mail or the desktop. */
export function getNotificationMessage(notification: Notification, actorNames: string[], receiver: MaybeUser) {
  const { elementTitle, text, assignments = [], reminders = [] } = notification.details ?? {};
  const changes = notification.type === NotificationType.SHARE_REMINDER ? getElementChangeGroups({ notification }) : [];
  return {
    boardTitle: elementTitle || 'Your board',
    statement: compact([formatNameList(actorNames), describeNotification(notification)]).join(' '),
    lines: compact([
      text,
      ...[...assignments, ...changes].map((each) => each.text),
      ...reminders.map(
        (reminder) =>
          `${getNotificationReminderDueDateTextAlignedToUsersTimezone(reminder, receiver)}: ${reminder.text}`,
      ),
    ]),
  };
}
