import { getDueTime, type TaskDueDate } from '#common/tasks/taskContent.ts';
import { friendlyDateFormatter } from '#common/utils/friendlyDateFormatter.ts';
import { friendlyTimeFormatter } from '#common/utils/friendlyTimeFormatter.ts';
import { simpleTimeFormatter } from '#common/utils/simpleTimeFormatter.ts';
import { isDueToday, isOverdue } from '#common/utils/timeUtil.ts';

export function getDueDateClass(due: TaskDueDate, isComplete: boolean, now: number) {
  if (isComplete) return 'completed';
  if (isOverdue(getDueTime(due), due.hasDueDateTime, now)) return 'overdue';
  return isDueToday(getDueTime(due), now) ? 'due-today' : 'due-future';
}

const lowerFirstLetter = (text: string) => text.replace(/^./, (letter) => letter.toLowerCase());

export function getDueDatePillContent(due: TaskDueDate, isComplete: boolean, now: number) {
  const timestamp = getDueTime(due);
  if (getDueDateClass(due, isComplete, now) === 'overdue' && isDueToday(timestamp, now)) {
    return `Due ${lowerFirstLetter(friendlyTimeFormatter({ timestamp, fromTimestamp: now, showSuffix: true }))}`;
  }
  const day = friendlyDateFormatter({
    timestamp,
    relativeTimestamp: now,
    simpleFormat: 'd mmm',
    longFormat: 'd mmm yyyy',
  });
  return `Due ${lowerFirstLetter(day)}${due.hasDueDateTime ? ` (${simpleTimeFormatter(timestamp)})` : ''}`;
}
