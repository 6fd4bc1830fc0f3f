import { getEmojiText } from '../reactions/emoji.ts';
import { friendlyDateFormatter } from '../utils/friendlyDateFormatter.ts';
import { humanTime } from '../utils/humanTime.ts';
import { simpleTimeFormatter } from '../utils/simpleTimeFormatter.ts';
import { formatNameList, pluralise } from '../utils/stringUtil.ts';
import { isOverdue, SECOND } from '../utils/timeUtil.ts';
import { getChangeGroups, getNewBoards, getSingleChangedType } from './notificationChanges.ts';
import { NotificationType } from './notificationConstants.ts';
import type { Notification, Reminder } from './notificationModel.ts';

export function describeDueDate({ dueDate, hasTime }: Reminder, now?: number) {
  const day = friendlyDateFormatter({
    timestamp: dueDate,
    simpleFormat: 'd mmm',
    longFormat: 'd mmm yyyy',
    relativeTimestamp: now,
  });
  return hasTime ? `${day} (${simpleTimeFormatter(dueDate)})` : day;
}

/** Changes to one type of element fit into the sentence. Those to several are listed below it. */
function describeUpdate(notification: Notification) {
  if (!getSingleChangedType(notification)) return 'made these changes:';
  const sentence = formatNameList(getChangeGroups(notification).map(({ text }) => text.toLowerCase()));
  return getNewBoards(notification).length > 0 ? `${sentence}:` : sentence;
}

function describeShareReminder({ details = {} }: Notification) {
  const { shareTimestamp, elementChanges = {} } = details;
  const age = shareTimestamp ? ` ${humanTime((Date.now() - shareTimestamp) / SECOND, true)}` : '';
  const since = Object.keys(elementChanges).length > 0 ? ' and has made these changes since:' : '';
  return `shared this board with you${age}${since}`;
}

/** What follows the names of the actors. A reminder has none. */
export function describeNotification(notification: Notification) {
  const { type, timestamp, isReply, actorIds = [], details = {} } = notification;
  const { commentCount = 1, assignments = [], reminders = [], emojiCodes = [] } = details;
  const taskCount = assignments.filter(({ text }) => text).length;
  const soon = reminders.some(({ dueDate, hasTime }) => !isOverdue(dueDate, hasTime, timestamp)) ? ' soon' : '';
  switch (type) {
    case NotificationType.COMMENT:
      return isReply ? 'replied to your comment' : `added ${commentCount} ${pluralise('comment', commentCount)}`;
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
      return getSingleChangedType(notification) ? describeUpdate(notification) : 'made to-do item changes';
    case NotificationType.BOARD_TASKS_REMINDER:
      return `The following ${reminders.length > 1 ? 'tasks are' : 'task is'} due${soon}:`;
    default:
      return describeUpdate(notification);
  }
}
