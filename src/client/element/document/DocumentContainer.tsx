import { type MouseEvent, useEffect, useState } from 'react';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { Document } from './Document.tsx';
import { LoadableDocumentModal } from './modal/LoadableDocumentModal.ts';

const MIN_CARD_WIDTH = 20;

const toWidth = ({ width }: DraggedSize) => ({ width: Math.max(width, MIN_CARD_WIDTH) });

export function DocumentContainer(props: ElementContainerProps) {
  const { element, elementId, gridSize, isSingleSelected } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();

  useEffect(() => {
    if (isSingleSelected) LoadableDocumentModal.preload();
  }, [isSingleSelected]);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    // In a text that is being edited, it selects a word.
    const isInText = props.isEditing && (event.target as Element).closest('.Caption, .EditableTitle');
    if (!isInText && !hasCommandModifier(event)) dispatch(navigateToElement({ elementId }));
  }

  return (
    <Document
      {...props}
      elementEvents={{ ...props.elementEvents, onDoubleClick: handleDoubleClick }}
      tempSize={draggedSize && toWidth(draggedSize)}
    >
      {!isIconViewMode(element) && shouldShowResizeHandle(props) && (
        <ElementResizeHandle
          {...{ elementId, gridSize, setTempSize }}
          setElementSize={(size, { transactionId }) =>
            dispatch(updateElement({ id: elementId, changes: toWidth(size), transactionId }))
          }
          handleDoubleClick={() => dispatch(updateElement({ id: elementId, changes: { width: null } }))}
        />
      )}
    </Document>
  );
}
