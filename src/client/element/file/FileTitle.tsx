import { EditableTitle } from '../../components/editableTitle/EditableTitle.tsx';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getMainEditorId, getMainEditorKey } from '../editing/elementEditorUtils.ts';
import type { FileViewProps } from './fileViewTypes.ts';

const MAX_TITLE_LENGTH = 500;

export function FileTitle(
  props: Pick<FileViewProps, 'element' | 'elementId'> & Partial<FileViewProps> & { filename?: string },
) {
  const { element, elementId, isEditable = false, filterQuery } = props;
  const editor = { editorId: getMainEditorId({ element }), editorKey: getMainEditorKey({ element }) };
  const isEditing = Boolean(props.isEditing) && props.currentEditorKey === editor.editorKey;

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div {...handlers}>
      <EditableTitle
        {...{ element, elementId, isEditable, isEditing, filterQuery }}
        initialValue={props.filename}
        maxLength={MAX_TITLE_LENGTH}
        isSelected={props.isSingleSelected}
        selectFirst
        selectAllOnEdit
        onStartEditing={() => props.startEditing?.(editor)}
        onStopEditing={() => props.stopEditing?.()}
      />
    </div>
  );
}
