import { useState } from 'react';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import type { ElementResizeHandleProps } from '../resizing/ElementResizeHandle.tsx';
import type { DraggedSize } from '../resizing/resizeGesture.ts';

/** Only the width can be dragged: the height always follows the children. */
const withinLimits = ({ width }: DraggedSize): DraggedSize => ({ width: Math.max(width, ELEMENT_DEFAULT_WIDTH) });

export function useColumnResizing({ elementId, gridSize }: ElementViewProps) {
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();

  const saveWidth = (width: number | null, transactionId?: number) =>
    dispatch(updateElement({ id: elementId, changes: { width }, transactionId }));

  const handleProps: ElementResizeHandleProps = {
    elementId,
    gridSize,
    setTempSize,
    setElementSize: (size, { transactionId }) => saveWidth(withinLimits(size).width, transactionId),
    handleDoubleClick: () => saveWidth(null),
  };

  return { tempSize: draggedSize && withinLimits(draggedSize), handleProps };
}
