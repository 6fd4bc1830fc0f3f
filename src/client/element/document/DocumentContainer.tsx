import { type MouseEvent, useEffect } from 'react';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { navigateToElement } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { useWidthResizing } from '../resizing/useWidthResizing.tsx';
import { Document } from './Document.tsx';
import { LoadableDocumentModal } from './modal/LoadableDocumentModal.ts';

const MIN_CARD_WIDTH = 20;

export function DocumentContainer(props: ElementContainerProps) {
  const { element, elementId, isSingleSelected } = props;
  const dispatch = useAppDispatch();
  const { tempSize, resizeHandle } = useWidthResizing(props, MIN_CARD_WIDTH);

  useEffect(() => {
    if (isSingleSelected) LoadableDocumentModal.preload();
  }, [isSingleSelected]);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    // In a text that is being edited, a double click selects a word.
    const isInText = props.isEditing && (event.target as Element).closest('.Caption, .EditableTitle');
    if (!isInText && !hasCommandModifier(event)) dispatch(navigateToElement({ elementId }));
  }

  return (
    <Document
      {...props}
      elementEvents={{ ...props.elementEvents, onDoubleClick: handleDoubleClick }}
      tempSize={tempSize}
    >
      {!isIconViewMode(element) && resizeHandle}
    </Document>
  );
}
