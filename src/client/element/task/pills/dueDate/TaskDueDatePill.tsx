import { isEqual } from 'es-toolkit';
import { useEffect, useReducer, useState } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { getIsTaskComplete, getTaskDueDate, type TaskDueDate } from '#common/tasks/taskContent.ts';
import { REMINDER_VALUES } from '#common/tasks/taskReminders.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';
import { type PillProps, TaskPill } from '../TaskPill.tsx';
import { getDueDateClass, getDueDatePillContent } from './dueDateDisplay.ts';
import { TaskDueDatePopupContent } from './TaskDueDatePopupContent.tsx';

/** Redraws the pill each minute, because a to-do may fall due while its board stands open. */
function useRedrawEveryMinute() {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const timer = setInterval(redraw, MINUTE);
    return () => clearInterval(timer);
  }, []);
}

export function TaskDueDatePill(props: PillProps) {
  const { elementId, element, isOpen } = props;
  const stored = getTaskDueDate(element);
  const [draft, setDraft] = useState<{ due: TaskDueDate; replaces?: TaskDueDate }>();
  // A date that somebody else chooses meanwhile takes the place of the draft.
  const isStale = draft && (!isOpen || !isEqual(draft.replaces, stored));
  if (isStale) setDraft(undefined);
  useRedrawEveryMinute();

  const due = draft && !isStale ? draft.due : stored;
  const isComplete = getIsTaskComplete(element);
  const now = getCurrentTime();

  return (
    <TaskPill
      {...props}
      kind="due-date"
      className={classNames('TaskDueDatePill', due && getDueDateClass(due, isComplete, now))}
      populated={!!due}
      removeLabel="Remove due date"
      popup={
        <TaskDueDatePopupContent
          elementId={elementId}
          due={due}
          onChange={(picked) => setDraft(picked && { due: picked, replaces: stored })}
        />
      }
    >
      {due && due.dueReminder !== REMINDER_VALUES.NONE && <Icon name="reminder-bell-mini" />}
      {due ? getDueDatePillContent(due, isComplete, now) : 'Set due date…'}
    </TaskPill>
  );
}
