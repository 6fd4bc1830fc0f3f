/*
 * Chooses the words for what a notification tells, written so that they can follow the names of
 * the actors. The choice goes by type; board updates and share reminders have helpers of their
 * own, and the words for changed elements come from the change groups. A colon at the end leads
 * into a list, such as the tasks that `getNotificationMessage` puts into its lines, so the two
 * have to be changed together.
 */
import { getEmojiText } from '../reactions/emoji.ts';
import { friendlyTimeFormatter } from '../utils/friendlyTimeFormatter.ts';
import { formatNameList, pluralise } from '../utils/stringUtil.ts';
import { NotificationType } from './notificationConstants.ts';
import {
  describeNotificationChanges,
  getNotificationElementChangeElementTypes,
  getNotificationNewBoards,
} from './notificationEntryElementChangeUtils.ts';
import type { Notification } from './notificationModel.ts';
import { isNotificationReply } from './notificationPropertyUtils.ts';
import { getIsDueSoon } from './notificationReminderUtils.ts';

/** Changes to one type of element fit into the sentence. Those to several are listed below it. */
function describeUpdate(notification: Notification) {
  // Types are counted once across added and edited elements: 2 notes added and 1 edited are a
  // single type and read "added 2 notes and edited 1 note".
  if (getNotificationElementChangeElementTypes({ notification }).length !== 1) return 'made these changes:';
  const sentence = describeNotificationChanges({ notification });
  return getNotificationNewBoards({ notification }).length > 0 ? `${sentence}:` : sentence;
}

function describeShareReminder({ details = {} }: Notification) {
  const { shareTimestamp, elementChanges = {} } = details;
  // Each optional part brings its own leading space, so that leaving it out leaves no gap.
  const age = shareTimestamp ? ` ${friendlyTimeFormatter({ timestamp: shareTimestamp, showSuffix: true })}` : '';
  const since = Object.keys(elementChanges).length > 0 ? ' and has made these changes since:' : '';
  return `shared this board with you${age}${since}`;
}

/** The words that follow the names of the actors. A reminder has no actors. */
export function describeNotification(notification: Notification): string {
  const { type, actorIds = [], details = {} } = notification;
  const { commentCount = 1, assignments = [], reminders = [], emojiCodes = [] } = details;
  // Tasks without a text would give no line below, so they are not counted. Two assignments of
  // which one has a text read "assigned a task to you:", and with no text at all the colon goes
  // too.
  const taskCount = assignments.filter(({ text }) => text).length;
  // There is no default branch, so under strict null checks the compiler reports a kind that was
  // added without words.
  switch (type) {
    case NotificationType.COMMENT:
      return isNotificationReply(notification)
        ? 'replied to your comment'
        : `added ${commentCount} ${pluralise('comment', commentCount)}`;
    case NotificationType.MENTION:
      return 'mentioned you';
    case NotificationType.ASSIGNMENT:
      return `assigned ${taskCount > 1 ? `${taskCount} tasks` : 'a task'} to you${taskCount > 0 ? ':' : ''}`;
    case NotificationType.REACTION:
      return `reacted with ${formatNameList(emojiCodes.map(getEmojiText))}`;
    case NotificationType.SHARE:
      return 'shared this board with you';
    case NotificationType.SHARE_REMINDER:
      return describeShareReminder(notification);
    case NotificationType.UNSHARE:
      return 'removed your access to this board';
    case NotificationType.BOARD_VIEW:
      return `${actorIds.length > 1 ? 'have' : 'has'} seen your changes`;
    case NotificationType.BOARD_TASKS_UPDATE:
      // The description is empty when there are no groups, and the general words then take its
      // place.
      return describeNotificationChanges({ notification }) || 'made to-do item changes';
    case NotificationType.BOARD_TASKS_REMINDER:
      // One task that still had time is enough for "soon". If all were overdue when the reminder
      // came, the text ends in "due:".
      return `The following ${reminders.length > 1 ? 'tasks are' : 'task is'} due${getIsDueSoon({ notification }) ? ' soon' : ''}:`;
    case NotificationType.BOARD_UPDATE:
    case NotificationType.NEW_TEMPLATE:
      return describeUpdate(notification);
  }
}
