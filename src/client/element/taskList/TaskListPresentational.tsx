/*
 * Draws a to-do list that cannot be edited: the title if it is shown, then one read-only row for
 * each entry of useTaskRows, all within an ElementSheet. The drag preview of a new list also gets
 * a Task built from the list's own id and element, at depth 0.
 */
import { getShowTitle, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { DRAG_PREVIEW_ID } from '../../utils/dnd/draggingConstants.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { Task } from '../task/Task.tsx';
import { ReadOnlyTask } from '../task/TaskPresentational.tsx';
import { TitleTiptapEditor } from '../titleEditor/TitleTiptapEditor.tsx';
import { TITLE_PLACEHOLDER } from './TaskListTitle.tsx';
import { useTaskRows } from './useTaskRows.ts';
import './TaskList.scss';

/**
 * Keeps the title editor out of editing and selection. Its update handler does nothing, so a title
 * drawn here has no way to the store.
 */
const READ_ONLY = { isEditable: false, isEditing: false, isSingleSelected: false, onUpdateTitle() {} };

export function TaskListPresentational(props: ElementViewProps) {
  const { elementId, element } = props;
  const rows = useTaskRows(elementId, false);

  return (
    <ElementSheet {...props} baseClass="TaskList">
      {getShowTitle(element) && (
        <TitleTiptapEditor {...READ_ONLY} title={getTitle(element)} placeholder={TITLE_PLACEHOLDER} />
      )}
      {rows.map(({ id, depth }) => (
        <ReadOnlyTask key={id} elementId={id} depth={depth} />
      ))}
      {/* A list that is still to be created shows the empty to-do that it will have. */}
      {elementId === DRAG_PREVIEW_ID && <Task elementId={elementId} element={element} depth={0} />}
    </ElementSheet>
  );
}
