import { classNames } from '#client/utils/classNames.ts';
import { getShowAssignments, getTaskAssignment } from '#common/tasks/taskContent.ts';
import { type PillProps, TaskPill } from '../TaskPill.tsx';
import { TaskAssignmentPopupContent } from './TaskAssignmentPopupContent.tsx';

export function TaskAssignmentPill(props: PillProps) {
  const { elementId, element } = props;
  const assignment = getShowAssignments(element) ? getTaskAssignment(element) : undefined;

  return (
    <TaskPill
      {...props}
      kind="assignment"
      className={classNames('TaskAssignmentPill', { assigned: assignment })}
      populated={!!assignment}
      removeLabel="Remove assignment"
      popup={<TaskAssignmentPopupContent elementId={elementId} assigneeId={assignment?.assigneeId} />}
    >
      <span className="pill-text">{assignment ? `@${assignment.assigneeName}` : 'Assign to…'}</span>
    </TaskPill>
  );
}
