import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification, Reminder } from '#common/notifications/notificationModel.ts';
import { describeChanges, describeDueDate } from '#common/notifications/notificationTexts.ts';
import { getTextParts } from '#common/utils/getTextParts.ts';
import { isOverdue, isSameDay } from '#common/utils/timeUtil.ts';

const SUMMARISED_TYPES: NotificationType[] = [NotificationType.BOARD_UPDATE, NotificationType.SHARE_REMINDER];

function getReminderDueDateClass({ dueDate, hasTime }: Reminder, time: number) {
  if (isOverdue(dueDate, hasTime, time)) return 'overdue';
  return isSameDay(dueDate, time) ? 'due-today' : 'due-future';
}

function NotificationMessage({ text = '', mentionRanges, commentCount = 1 }: NonNullable<Notification['details']>) {
  return (
    <div className="NotificationMessage">
      “
      {getTextParts({ text, ranges: mentionRanges }).map((part, index) => (
        <span key={index} className={part.isMatch ? 'MentionEntity' : undefined}>
          {part.text}
        </span>
      ))}
      {commentCount > 1 && '...'}”
    </div>
  );
}

/** What stands below an entry's statement. */
export function NotificationDetails({ notification }: { notification: Notification }) {
  const { type, timestamp, details = {} } = notification;
  const { text, assignments = [], reminders = [] } = details;
  if (text) return <NotificationMessage {...details} />;

  return (
    <ul className="NotificationDetails">
      {SUMMARISED_TYPES.includes(type) && describeChanges(notification).map((line) => <li key={line}>{line}</li>)}
      {assignments
        .filter((assignment) => assignment.text)
        .map((assignment) => (
          <li key={assignment.elementId} className="assignment">
            {assignment.text}
          </li>
        ))}
      {reminders.map((reminder) => (
        <li key={reminder.elementId}>
          <span className={`due-date ${getReminderDueDateClass(reminder, timestamp)}`}>
            {describeDueDate(reminder)}
          </span>{' '}
          {reminder.text}
        </li>
      ))}
    </ul>
  );
}
