import { countBy } from 'es-toolkit';
import { getElementDisplayName, getElementDisplayNamePlural } from '../elements/elementRegistry.ts';
import { getEmojiText } from '../reactions/emoji.ts';
import { friendlyDateFormatter } from '../utils/friendlyDateFormatter.ts';
import { simpleTimeFormatter } from '../utils/simpleTimeFormatter.ts';
import { formatNameList, pluralise } from '../utils/stringUtil.ts';
import { isOverdue } from '../utils/timeUtil.ts';
import { ElementChangeMessage, NotificationType } from './notificationConstants.ts';
import type { Notification, Reminder } from './notificationModel.ts';

export function describeDueDate({ dueDate, hasTime }: Reminder) {
  const day = friendlyDateFormatter({ timestamp: dueDate, simpleFormat: 'd mmm', longFormat: 'd mmm yyyy' });
  return hasTime ? `${day} (${simpleTimeFormatter(dueDate)})` : day;
}

/** "Added 2 notes", "Edited 1 table". */
export function describeChanges({ details }: Notification) {
  const changes = Object.values(details?.elementChanges ?? {});
  const verbs = [
    [ElementChangeMessage.CREATED, 'Added'],
    [ElementChangeMessage.UPDATED, 'Edited'],
  ];
  return verbs.flatMap(([kind, verb]) => {
    const types = changes.flatMap(({ message, elementType }) => (message === kind && elementType) || []);
    const counts = countBy(types, (type) => type);
    return [...new Set(types)].map((type) => {
      const singular = getElementDisplayName(type) ?? 'item';
      const name = (counts[type] > 1 && getElementDisplayNamePlural(type)) || pluralise(singular, counts[type]);
      return `${verb} ${counts[type]} ${name.toLowerCase()}`;
    });
  });
}

/** What follows the names of the actors. A reminder has none. */
export function describeNotification({ type, timestamp, isReply, actorIds = [], details = {} }: Notification) {
  const { commentCount = 1, assignments = [], reminders = [], emojiCodes = [] } = details;
  const hasChanges = Object.keys(details.elementChanges ?? {}).length > 0;
  const soon = reminders.some(({ dueDate, hasTime }) => !isOverdue(dueDate, hasTime, timestamp)) ? ' soon' : '';
  switch (type) {
    case NotificationType.COMMENT:
      return isReply ? 'replied to your comment' : `added ${commentCount} ${pluralise('comment', commentCount)}`;
    case NotificationType.MENTION:
      return 'mentioned you';
    case NotificationType.ASSIGNMENT:
      return `assigned ${assignments.length > 1 ? `${assignments.length} tasks` : 'a task'} to you`;
    case NotificationType.REACTION:
      return `reacted with ${formatNameList(emojiCodes.map(getEmojiText))}`;
    case NotificationType.SHARE:
      return 'shared this board with you';
    case NotificationType.SHARE_REMINDER:
      return `shared this board with you${hasChanges ? ' and has made these changes since:' : ''}`;
    case NotificationType.UNSHARE:
      return 'removed your access to this board';
    case NotificationType.BOARD_VIEW:
      return `${actorIds.length > 1 ? 'have' : 'has'} seen your changes`;
    case NotificationType.BOARD_TASKS_UPDATE:
      return 'made to-do item changes';
    case NotificationType.BOARD_TASKS_REMINDER:
      return `The following ${reminders.length > 1 ? 'tasks are' : 'task is'} due${soon}:`;
    default:
      return 'made these changes:';
  }
}
