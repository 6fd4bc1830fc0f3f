/*
 * Gives the words and the class for the due date of a reminder. Two points in time matter here:
 * the text for a receiver is worked out against the present, while overdue and due today are
 * judged by the time of the notification, so the class stays the same however late it is read.
 */
import type { MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { getDateAlignedToUserTimezone } from '../users/utils/userTimeUtils.ts';
import { friendlyDateFormatter } from '../utils/friendlyDateFormatter.ts';
import { simpleTimeFormatter } from '../utils/simpleTimeFormatter.ts';
import { getCurrentTime, isOverdue, isSameDay } from '../utils/timeUtil.ts';
import type { Notification, Reminder } from './notificationModel.ts';
import {
  getNotificationReminders,
  getNotificationTimestamp,
  getReminderDueDate,
  hasReminderDueTime,
} from './notificationPropertyUtils.ts';

/** Gives a text such as "Tomorrow (3:30pm)". */
export function getFormattedDueDateText(reminder: Reminder, dueDate: number, referenceTime?: number) {
  const day = friendlyDateFormatter({
    timestamp: dueDate,
    simpleFormat: 'd mmm',
    longFormat: 'd mmm yyyy',
    relativeTimestamp: referenceTime,
  });
  return hasReminderDueTime(reminder) ? `${day} (${simpleTimeFormatter(dueDate)})` : day;
}

export const getNotificationReminderDueDateText = (reminder: Reminder) =>
  getFormattedDueDateText(reminder, getReminderDueDate(reminder));

/** The due date as the user's clock shows it, for a text that is written on another machine. */
export function getNotificationReminderDueDateTextAlignedToUsersTimezone(reminder: Reminder, user: MaybeUser) {
  // The result is meant for display on this machine's clock and is no longer the true instant.
  const align = (time: number) => +getDateAlignedToUserTimezone(new Date(time), user);
  const dueDate = getReminderDueDate(reminder);
  // A `dueDay` is already read as midnight on this machine, so a shift of one hour back would turn
  // 6 May into 5 May. The present is aligned in both cases, so that words such as "Tomorrow" go by
  // the user's day.
  return getFormattedDueDateText(reminder, reminder.dueDay ? dueDate : align(dueDate), align(getCurrentTime()));
}

type NotifiedReminder = { reminder: Reminder; notification: Notification };

const isReminderOverdue = ({ reminder, notification }: NotifiedReminder) =>
  isOverdue(getReminderDueDate(reminder), hasReminderDueTime(reminder), getNotificationTimestamp(notification));

export function getReminderDueDateClass({ reminder, notification }: NotifiedReminder) {
  // This has to come before the comparison of days: a task due at 11:00 is overdue in a
  // notification of 12:00, though both fall on one day. Without a time, the same task is still due
  // today.
  if (isReminderOverdue({ reminder, notification })) return 'overdue';
  return isSameDay(getReminderDueDate(reminder), getNotificationTimestamp(notification)) ? 'due-today' : 'due-future';
}

/** Whether one of the tasks still had time when the reminder came. */
export const getIsDueSoon = ({ notification }: Pick<NotifiedReminder, 'notification'>) =>
  getNotificationReminders(notification).some((reminder) => !isReminderOverdue({ reminder, notification }));
