import { type KeyboardEvent, type MouseEvent, type PointerEventHandler, useRef } from 'react';
import { ElementSimpleContentEditable } from '#client/components/editableTitle/ElementSimpleContentEditable.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { getLineLabel } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { toContentEdit } from '../../drafts/useDraft.ts';
import { finishEditingElement } from '../../editing/currentlyEditingActions.ts';
import { getMainEditor } from '../../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../../elementViewTypes.ts';
import { getEditorDomElementId } from '../../utils/elementUtil.ts';
import { saveLineLabel } from '../lineActions.ts';
import { LineLabel } from './LineLabel.tsx';

const MAX_LABEL_LENGTH = 500;

type LineLabelContainerProps = ElementContainerProps & {
  controlPoint: Point;
  /** Given while the label is a grip that bends the line. */
  onPointerDown?: PointerEventHandler;
  /** Called at a double click; given only to a bent line. */
  onStraighten?: () => void;
};

export function LineLabelContainer(props: LineLabelContainerProps) {
  const { element, elementId, isEditing } = props;
  const dispatch = useAppDispatch();
  const stopEditing = () => dispatch(finishEditingElement(elementId));
  const wasEditingAtFirstClick = useRef(false);

  /** On a selected line, the first click has opened the text already. */
  function handleClickCapture(event: MouseEvent) {
    if (event.detail === 1) wasEditingAtFirstClick.current = isEditing;
    if (event.detail !== 2 || wasEditingAtFirstClick.current || !props.onStraighten) return;
    event.stopPropagation();
    if (isEditing) stopEditing();
    props.onStraighten();
  }

  function handleKeyDown({ key, currentTarget }: KeyboardEvent) {
    if (key === 'Backspace' && isEditing && !currentTarget.textContent.trim()) stopEditing();
  }

  function getEdit(text: string) {
    const before = { lineLabel: getContentField(element, 'lineLabel') ?? null };
    const lineLabel = text.trim();
    return lineLabel ? toContentEdit(elementId, { lineLabelEnabled: true, lineLabel }, before) : undefined;
  }

  return (
    <LineLabel
      // While the text is typed in, a press in it moves the caret.
      {...(!isEditing && props.elementEvents)}
      id={getEditorDomElementId(elementId)}
      line={element}
      controlPoint={props.controlPoint}
      className={isEditing ? 'editing' : undefined}
      onPointerDown={props.onPointerDown}
      onClickCapture={handleClickCapture}
      onKeyDown={handleKeyDown}
      data-no-drag
    >
      <ElementSimpleContentEditable
        className="LineLabelContentEditable line-label-content"
        label="Label"
        enterKeyHint="done"
        maxLength={MAX_LABEL_LENGTH}
        multiline
        allowLineBreaks
        selectAllOnEdit
        selectFirst
        isEditing={isEditing}
        isEditable={props.isEditable}
        isSelected={props.isSingleSelected}
        filterQuery={props.filterQuery}
        onStartEditing={() => props.startEditing(getMainEditor({ element }))}
        onStopEditing={stopEditing}
        onUpdate={(text) => dispatch(saveLineLabel(elementId, text.trim()))}
        getEdit={getEdit}
      >
        {getLineLabel(element) || 'Label'}
      </ElementSimpleContentEditable>
    </LineLabel>
  );
}
