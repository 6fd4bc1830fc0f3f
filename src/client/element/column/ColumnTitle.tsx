import { COLUMN_DEFAULT_TITLE } from '#common/columns/columnConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { normaliseTitle } from '#common/utils/stringUtil.ts';
import { takeTypingTransactionId } from '../../components/collision/shiftCause.ts';
import { EditableTitle } from '../../components/editableTitle/EditableTitle.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getMainEditor } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';

/** The header is all that a full column offers to the pointer, so the first click on its title only selects. */
export function ColumnTitle(props: ElementContainerProps) {
  const { elementId, element, isEditable, isEditing, filterQuery } = props;
  const dispatch = useAppDispatch();

  const startEditing = () => props.startEditing(getMainEditor({ element }));

  function save(edit: { title: string }) {
    const title = normaliseTitle(edit.title);
    if (title === getTitle(element)) return;
    dispatch(updateElement({ id: elementId, changes: { title }, transactionId: takeTypingTransactionId(elementId) }));
  }

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div {...handlers}>
      <EditableTitle
        {...{ elementId, element, isEditable, isEditing, filterQuery }}
        initialValue={COLUMN_DEFAULT_TITLE}
        isSelected={props.isSingleSelected}
        selectFirst
        selectAllOnEdit
        onStartEditing={startEditing}
        onStopEditing={props.stopEditing}
        onUpdate={save}
      />
    </div>
  );
}
