import { EditableTitle, type EditableTitleProps } from '../components/editableTitle/EditableTitle.tsx';
import { markEventAsHandled } from '../utils/react/handledEvents.ts';
import { getMainEditor } from './editing/elementEditorUtils.ts';
import type { ElementContainerProps, ElementViewProps } from './elementViewTypes.ts';

export type ElementTitleProps = Pick<ElementViewProps, 'element' | 'elementId'> &
  Partial<ElementContainerProps> &
  Pick<EditableTitleProps, 'initialValue' | 'maxLength' | 'wrapTitleElement' | 'opensOnDoubleClick' | 'onUpdate'> & {
    className?: string;
  };

/** The title of an element, which is edited in place. The element's view hands it its own props. */
export function ElementTitle(props: ElementTitleProps) {
  const { element, elementId, isEditable = false, filterQuery, initialValue, maxLength, wrapTitleElement } = props;
  const editor = getMainEditor({ element });
  const isEditing = Boolean(props.isEditing) && props.currentEditorKey === editor.editorKey;

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div className={props.className} {...handlers}>
      <EditableTitle
        {...{ element, elementId, isEditable, isEditing, filterQuery, initialValue, maxLength, wrapTitleElement }}
        isSelected={props.isSingleSelected}
        selectFirst
        opensOnDoubleClick={props.opensOnDoubleClick}
        selectAllOnEdit
        onUpdate={props.onUpdate}
        onStartEditing={() => props.startEditing?.(editor)}
        onStopEditing={(options) => props.stopEditing?.(options)}
      />
    </div>
  );
}
