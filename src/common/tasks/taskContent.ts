import { compact } from 'es-toolkit';
import type { MaybeElement } from '../elements/elementModel.ts';
import { getContentField } from '../elements/utils/elementPropertyUtils.ts';
import type { ReminderValue } from './taskReminders.ts';

export type TaskDueDate = {
  /** ISO text on the clock of whoever chose it. It always carries a time of day, which only counts with `hasDueDateTime`. */
  dueDate: string;
  hasDueDateTime: boolean;
  dueReminder: ReminderValue;
};

export type TaskAssignment = {
  assigneeId: string;
  assigneeName: string;
  assignerId: string;
  /** The key is stored with this spelling. */
  assigmentTimestamp: number;
};

export const getIsTaskComplete = (task: MaybeElement) => Boolean(getContentField(task, 'isComplete'));
export const getShowDueDate = (task: MaybeElement) => Boolean(getContentField(task, 'showDueDate'));
export const getShowAssignments = (task: MaybeElement) => Boolean(getContentField(task, 'showAssignments'));

/** A to-do has one assignee at most. */
export const getTaskAssignment = (task: MaybeElement): TaskAssignment | undefined =>
  getContentField<TaskAssignment[]>(task, 'assignments')?.[0];

export function getTaskDueDate(task: MaybeElement): TaskDueDate | undefined {
  const dueDate = getContentField<string>(task, 'dueDate');
  if (!getShowDueDate(task) || !dueDate || Number.isNaN(Date.parse(dueDate))) return undefined;
  return {
    dueDate,
    hasDueDateTime: Boolean(getContentField(task, 'hasDueDateTime')),
    dueReminder: getContentField<ReminderValue>(task, 'dueReminder') ?? 'none',
  };
}

const TEXT_WITH_DAY = /^(\d{4}-\d\d-\d\d)(T[\d:.]+)?([+-]\d\d:\d\d)?$/;

/** The day of a due date without a time. It is the same for all, wherever they are; a text in UTC tells none. */
export const getDueDay = ({ dueDate, hasDueDateTime }: Pick<TaskDueDate, 'dueDate' | 'hasDueDateTime'>) =>
  hasDueDateTime ? undefined : TEXT_WITH_DAY.exec(dueDate)?.[1];

/** When the task is due by the clock of this machine. */
export function getDueTime(due: Pick<TaskDueDate, 'dueDate' | 'hasDueDateTime'>) {
  const day = getDueDay(due);
  const [, , time = 'T00:00'] = TEXT_WITH_DAY.exec(due.dueDate) ?? [];
  return Date.parse(day ? day + time : due.dueDate);
}

/** Who is to do the task and by when, as far as the to-do shows that: what stands behind its text outside the board. */
export function getTaskNotes(task: MaybeElement, locale: string, timeZone?: string) {
  const due = getTaskDueDate(task);
  const day = due && getDueDay(due);
  const timeStyle = due?.hasDueDateTime ? 'short' : undefined;
  const format = { dateStyle: 'medium', timeStyle, timeZone: day ? 'UTC' : timeZone } as const;
  const notes = compact([
    getShowAssignments(task) && getTaskAssignment(task)?.assigneeName,
    due && `due ${new Date(day ?? due.dueDate).toLocaleString(locale, format)}`,
  ]);
  return notes.length > 0 ? ` (${notes.join(', ')})` : '';
}
