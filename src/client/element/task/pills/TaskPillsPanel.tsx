import type { ReactNode } from 'react';
import { activePopupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { TaskAssignmentPill } from './assignment/TaskAssignmentPill.tsx';
import { TaskDueDatePill } from './dueDate/TaskDueDatePill.tsx';
import { getPillPopupId, IS_PILL_SHOWN, type PillKind } from './taskPillActions.ts';
import './TaskPills.scss';

type TaskPillsPanelProps = {
  elementId: string;
  element: ImQVElement;
  isEditable: boolean;
  /** The reactions, which follow the pills in their row. */
  children?: ReactNode;
};

const PILL_VIEWS = { 'due-date': TaskDueDatePill, assignment: TaskAssignmentPill };
const PILL_KINDS = Object.keys(PILL_VIEWS) as PillKind[];

/** A pill whose popup is open is shown even if the to-do has none yet: nothing is stored until something is picked. */
export function TaskPillsPanel({ children, ...props }: TaskPillsPanelProps) {
  const { elementId, element, isEditable } = props;
  const openKind = useAppSelector((state) =>
    PILL_KINDS.find((kind) => isEditable && activePopupSelector(state).has(getPillPopupId(kind, elementId))),
  );
  const kinds = PILL_KINDS.filter((kind) => kind === openKind || IS_PILL_SHOWN[kind](element));
  if (kinds.length === 0 && !children) return null;

  return (
    <div className="TaskPillsPanel">
      {kinds.map((kind) => {
        const Pill = PILL_VIEWS[kind];
        return <Pill key={kind} {...props} isOpen={kind === openKind} />;
      })}
      {children}
    </div>
  );
}
