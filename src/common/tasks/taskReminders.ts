import type { MaybeElement } from '../elements/elementModel.ts';
import type { Reminder } from '../notifications/notificationModel.ts';
import { addDays, getCurrentTime, MINUTE } from '../utils/timeUtil.ts';
import { getDueTime, getTaskDueDate, type TaskDueDate } from './taskContent.ts';

/** A number is the minutes from the due time to the reminder. */
export const REMINDER_VALUES = {
  NONE: 'none',
  WHEN_DUE: '0',
  TEN_MINUTES_BEFORE: '-10',
  ONE_HOUR_BEFORE: '-60',
  NINE_AM_DAY_OF: '9am',
  NINE_AM_DAY_BEFORE: '9am_-1_day',
} as const;
export type ReminderValue = (typeof REMINDER_VALUES)[keyof typeof REMINDER_VALUES];

const { NONE, WHEN_DUE, NINE_AM_DAY_OF, NINE_AM_DAY_BEFORE } = REMINDER_VALUES;

export const getReminderOptions = (hasTime: boolean): ReminderValue[] =>
  hasTime ? Object.values(REMINDER_VALUES) : [NONE, NINE_AM_DAY_OF, NINE_AM_DAY_BEFORE];

/** The reminder once the due time is switched on or off. What the user has picked stays while it is on offer. */
export function chooseReminder(hasTime: boolean, current: ReminderValue, picked?: ReminderValue): ReminderValue {
  if (picked && getReminderOptions(hasTime).includes(picked)) return picked;
  if (current === NONE || current === NINE_AM_DAY_BEFORE) return current;
  return hasTime ? WHEN_DUE : NINE_AM_DAY_OF;
}

function getReminderTime(due: number, reminder: ReminderValue) {
  if (reminder === NINE_AM_DAY_OF) return new Date(due).setHours(9, 0, 0, 0);
  if (reminder === NINE_AM_DAY_BEFORE) return addDays(due, -1).setHours(9, 0, 0, 0);
  return due + Number(reminder) * MINUTE;
}

/** The reminder's time by this machine's time zone. Null also for a moment that has passed: it would ring at once. */
export function getReminderTimestamp(due: TaskDueDate, now = getCurrentTime()) {
  if (due.dueReminder === NONE) return null;
  const time = getReminderTime(getDueTime(due), due.dueReminder);
  return time > now ? time : null;
}

/** Whether the to-do still has the due date that it was reminded of. Somebody may have taken it back, or put it off. */
export const isStillDue = (task: MaybeElement, { dueDate }: Pick<Reminder, 'dueDate'>) =>
  Date.parse(getTaskDueDate(task)?.dueDate ?? '') === dueDate;
