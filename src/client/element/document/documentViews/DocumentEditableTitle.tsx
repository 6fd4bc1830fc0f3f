import { DOCUMENT_DEFAULT_TITLE } from '#common/documents/documentConstants.ts';
import { EditableTitle } from '../../../components/editableTitle/EditableTitle.tsx';
import { markEventAsHandled } from '../../../utils/react/handledEvents.ts';
import { getMainEditorId, getMainEditorKey } from '../../editing/elementEditorUtils.ts';
import type { DocumentViewProps } from '../documentViewTypes.ts';

export function DocumentEditableTitle(props: DocumentViewProps) {
  const { element, elementId, isEditable = false, filterQuery } = props;
  const editor = { editorId: getMainEditorId({ element }), editorKey: getMainEditorKey({ element }) };
  const isEditing = Boolean(props.isEditing) && props.currentEditorKey === editor.editorKey;

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div {...handlers}>
      <EditableTitle
        {...{ element, elementId, isEditable, isEditing, filterQuery }}
        initialValue={DOCUMENT_DEFAULT_TITLE}
        isSelected={props.isSingleSelected}
        selectFirst
        selectAllOnEdit
        onStartEditing={() => props.startEditing?.(editor)}
        onStopEditing={() => props.stopEditing?.()}
      />
    </div>
  );
}
