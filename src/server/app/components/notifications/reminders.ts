import { compact } from 'es-toolkit';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { ElementChangeMessage, NotificationType } from '#common/notifications/notificationConstants.ts';
import { getDueDay, getIsTaskComplete, getTaskAssignment, getTaskDueDate } from '#common/tasks/taskContent.ts';
import { attempt } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { findReadingLinks } from '../permissions/followedLinks.ts';
import { quote } from './mentions.ts';
import type { Draft } from './notify.ts';

type DueRow = { id: string; json: string; boardId: string; state: string; time: number };

/** Answers nothing for a task that asks for no reminder any more. In a copied board its assignee may not see it. */
function describeReminder(stores: Stores, { id, json, boardId, state }: DueRow) {
  const task: StoredElement = JSON.parse(json);
  const due = getTaskDueDate(task);
  const dueDate = Date.parse(due?.dueDate ?? '');
  if (!due || Number.isNaN(dueDate) || state !== 'PRESENT' || getIsTaskComplete(task)) return undefined;

  const people = compact([getTaskAssignment(task)?.assigneeId, task.meta?.creator]);
  const userId = people.find((personId) => findReadingLinks(stores, personId, boardId));
  if (!userId) return undefined;
  const when = { dueDate, dueDay: getDueDay(due), hasTime: due.hasDueDateTime };
  return { userId, boardId, reminder: { elementId: id, ...when, text: quote(getTextContent(task)) } };
}

/** Each reminder is handed out once, however long ago its time came. Any change of its to-do has it looked at again. */
function takeDueTasks(stores: Stores) {
  const { db } = stores;
  const now = Date.now();
  const rows = db.all<DueRow>(
    `SELECT id, record AS json, board_id AS boardId, state, record ->> '$.content.dueReminderTimestamp' AS time
     FROM waiting_reminders CROSS JOIN readable_elements ON id = waiting_reminders.element_id
     WHERE waiting_reminders.due_at <= ?1 AND element_type = 'TASK' AND time <= ?1
       AND NOT EXISTS (SELECT 1 FROM past_reminders WHERE element_id = id AND due_at = time)`,
    now,
  );
  db.run('DELETE FROM waiting_reminders WHERE due_at <= ?', now);
  for (const { id, time } of rows)
    db.run('INSERT OR REPLACE INTO past_reminders (element_id, due_at) VALUES (?, ?)', id, time);
  return rows.flatMap(
    (row) => attempt(`There is no reminder of task ${row.id}`, () => describeReminder(stores, row)) ?? [],
  );
}

/** One for each person and board. */
export function takeDueReminders(stores: Stores): Draft[] {
  const change = { elementType: ElementType.TASK_TYPE, message: ElementChangeMessage.UPDATED };
  const groups = Map.groupBy(takeDueTasks(stores), ({ userId, boardId }) => `${userId} ${boardId}`);
  return Array.from(groups.values(), (tasks) => {
    const [{ userId, boardId }] = tasks;
    const reminders = tasks.map(({ reminder }) => reminder);
    const elementChanges = Object.fromEntries(reminders.map(({ elementId }) => [elementId, change]));
    const details = { reminders, elementChanges };
    return { type: NotificationType.BOARD_TASKS_REMINDER, userId, elementId: boardId, details };
  });
}
