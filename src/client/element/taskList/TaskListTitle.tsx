/*
 * Ties the title editor to the store. The title has no element of its own: starting to edit it
 * edits the list by its id, and each change goes into the list's content under the transaction id
 * that the editor hands over. Backspace in an empty title hides it through showTitle and leaves
 * the title field alone.
 */
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { TitleTiptapEditor } from '../titleEditor/TitleTiptapEditor.tsx';

/**
 * TaskListPresentational uses it too, so the placeholder stays the same in both views.
 */
export const TITLE_PLACEHOLDER = 'New To-do List';

export function TaskListTitle({ onLeave, ...props }: ElementContainerProps & { onLeave: () => void }) {
  const { elementId: id, element, isEditable, isEditing, isSingleSelected } = props;
  const dispatch = useAppDispatch();

  return (
    <TitleTiptapEditor
      className="TaskListTitleTiptapEditor"
      {...{ isEditable, isEditing, isSingleSelected, onLeave }}
      elementId={id}
      title={getTitle(element)}
      placeholder={TITLE_PLACEHOLDER}
      searchQuery={props.filterQuery}
      startEditing={() => dispatch(editElement({ id }))}
      onUpdateTitle={(title, transactionId) => dispatch(updateElement({ id, changes: { title }, transactionId }))}
      onEmptyBackspace={() => dispatch(updateElement({ id, changes: { showTitle: false } }))}
    />
  );
}
