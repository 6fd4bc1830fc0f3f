/*
 * Puts together the parts of a message: the board's title, a statement of who did what, and the
 * lines that go below it. The wording comes from the text and reminder helpers, while this code
 * joins the parts and drops empty ones. Without actor names the statement therefore starts
 * straight with its words, with no space before them.
 */
import { compact } from 'es-toolkit';
import type { MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { formatNameList } from '../utils/stringUtil.ts';
import { NotificationType } from './notificationConstants.ts';
import { getElementChangeGroups } from './notificationEntryElementChangeUtils.ts';
import type { Notification } from './notificationModel.ts';
import { getNotificationReminderDueDateTextAlignedToUsersTimezone } from './notificationReminderUtils.ts';
import { describeNotification } from './notificationTexts.ts';

/** A notification in plain words, for a mail or the desktop. */
export function getNotificationMessage(notification: Notification, actorNames: string[], receiver: MaybeUser) {
  const { elementTitle, text, assignments = [], reminders = [] } = notification.details ?? {};
  // The statement of a share reminder can end in "and has made these changes since:", and these
  // groups supply the lines that follow.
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
