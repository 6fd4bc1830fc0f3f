import { EditableTitle, type EditableTitleProps } from '../components/editableTitle/EditableTitle.tsx';
import { classNames } from '../utils/classNames.ts';
import { markEventAsHandled } from '../utils/react/handledEvents.ts';
import { getMainEditorId, getMainEditorKey } from './editing/elementEditorUtils.ts';
import type { ElementContainerProps, ElementViewProps } from './elementViewTypes.ts';

const MAX_TITLE_LENGTH = 500;

type MediaTitleProps = Pick<ElementViewProps, 'element' | 'elementId'> & {
  className?: string;
} & Partial<ElementContainerProps> &
  Pick<EditableTitleProps, 'initialValue' | 'wrapTitleElement'>;

/** The title of a file or a link. An element's view hands it its own props. */
export function MediaTitle(props: MediaTitleProps) {
  const { element, elementId, isEditable = false, filterQuery, initialValue, wrapTitleElement } = props;
  const editor = { editorId: getMainEditorId({ element }), editorKey: getMainEditorKey({ element }) };
  const isEditing = Boolean(props.isEditing) && props.currentEditorKey === editor.editorKey;

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div className={classNames('MediaTitle', props.className)} {...handlers}>
      <EditableTitle
        {...{ element, elementId, isEditable, isEditing, filterQuery, initialValue, wrapTitleElement }}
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
