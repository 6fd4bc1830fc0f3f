import { useAppSelector } from '../../store/storeHooks.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { useTaskRows } from '../taskList/useTaskRows.ts';
import { Task } from './Task.tsx';
import '../taskList/TaskList.scss';

export function ReadOnlyTask({ elementId, depth }: { elementId: string; depth: number }) {
  const element = useAppSelector((state) => getElementByIdSelector(state, { elementId }));
  return element && <Task elementId={elementId} element={element} depth={depth} />;
}

/** A to-do away from its list, as in a drag or in the trash: on a paper of its own, with its subtasks. */
export function TaskPresentational(props: ElementViewProps) {
  const rows = useTaskRows(props.elementId);
  return (
    <ElementSheet {...props} baseClass="TaskList lone-task" hasInnerReactions>
      <Task elementId={props.elementId} element={props.element} depth={0} />
      {rows.map(({ id, depth }) => (
        <ReadOnlyTask key={id} elementId={id} depth={depth + 1} />
      ))}
    </ElementSheet>
  );
}
