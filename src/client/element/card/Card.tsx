import type { ReactNode } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import type { ElementTextProps } from '../../components/documentEditor/ElementText.tsx';
import { ElementSheet } from '../ElementSheet.tsx';
import { getMainEditorId } from '../editing/elementEditorUtils.ts';
import type { ElementEvents, ElementInteractionState, ElementViewProps } from '../elementViewTypes.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { getIsFeatureEnabled } from '../feature/elementFeatureUtils.ts';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { CardTiptapEditor } from './editor/CardTiptapEditor.tsx';
import { ResizableCardEditorContainer } from './ResizableCardEditorContainer.tsx';
import './Card.scss';

export type CardTextHandlers = Pick<
  ElementTextProps,
  'noteId' | 'saveContent' | 'startEditing' | 'onEmptyBackspace' | 'onCommandEnter'
>;

/** With the view's props alone, the note is read-only. */
type CardProps = ElementViewProps &
  Partial<ElementInteractionState> & {
    elementEvents?: ElementEvents;
    textHandlers?: CardTextHandlers;
    tempSize?: DraggedSize;
    /** The text that is shown in place of the stored one. */
    liveText?: RichText;
    children?: ReactNode;
  };

const READ_ONLY: CardTextHandlers = { saveContent() {} };

export function Card({ textHandlers = READ_ONLY, children, ...props }: CardProps) {
  const { element, gridSize, isEditable = false, isSingleSelected = false } = props;
  const transparent = getIsFeatureEnabled(ELEMENT_FEATURES.TRANSPARENT, element);
  const isEditingText = !!props.isEditing && props.currentEditorId === getMainEditorId({ element });

  return (
    <ElementSheet {...props} baseClass="Card" transparent={transparent}>
      <ResizableCardEditorContainer
        element={element}
        gridSize={gridSize}
        isEditingText={isEditingText}
        tempContainerHeight={props.tempSize?.height && props.tempSize.height * gridSize}
        transparent={transparent}
        renderText={(editorRef) => (
          <CardTiptapEditor
            {...textHandlers}
            textContent={props.liveText ?? getTextContent(element)}
            editorRef={editorRef}
            searchQuery={props.filterQuery}
            isEditable={isEditable}
            isEditing={isEditingText}
            isSingleSelected={isSingleSelected}
          />
        )}
      />
      {children}
    </ElementSheet>
  );
}
