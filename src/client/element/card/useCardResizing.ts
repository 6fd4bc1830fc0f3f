import { useState } from 'react';
import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MIN_EDITABLE_WIDTH } from '#common/elements/elementConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import type { ElementResizeHandleProps } from '../resizing/ElementResizeHandle.tsx';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { CARD_MIN_HEIGHT, getHeightChanges, NO_HEIGHT_LIMITS } from './cardSizeUtil.ts';

const withinLimits = ({ width, height }: DraggedSize): DraggedSize => ({
  width: Math.max(width, ELEMENT_MIN_EDITABLE_WIDTH),
  height: height === undefined ? undefined : Math.max(height, CARD_MIN_HEIGHT),
});

/** The text's height in pixels at zoom 1. Its view is stretched to the note's height, which is let go of briefly. */
function measureTextHeight(elementNode: Element) {
  const container = elementNode.querySelector<HTMLElement>('.ResizableCardEditorContainer');
  if (!container) return 0;

  const { height } = container.style;
  container.style.height = 'auto';
  const { offsetHeight } = container;
  container.style.height = height;
  return offsetHeight;
}

export function useCardResizing({ elementId, gridSize }: ElementViewProps) {
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();

  const save = (changes: ElementChanges, transactionId?: number) =>
    dispatch(updateElement({ id: elementId, changes, transactionId }));

  const handleProps: ElementResizeHandleProps = {
    elementId,
    gridSize,
    setTempSize,
    setElementSize(size, { node, transactionId }) {
      const { width, height } = withinLimits(size);
      const heightChanges = height ? getHeightChanges(height, measureTextHeight(node) / gridSize) : {};
      save({ width, ...heightChanges }, transactionId);
    },
    handleDoubleClick: () => save({ width: null, ...NO_HEIGHT_LIMITS }),
  };

  return { tempSize: draggedSize && withinLimits(draggedSize), handleProps };
}
