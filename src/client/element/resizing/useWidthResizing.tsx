import { useState } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from './ElementResizeHandle.tsx';
import type { DraggedSize } from './resizeGesture.ts';

/** Resizes an element whose height follows from its content. A double click on the handle gives the default width. */
export function useWidthResizing(props: ElementContainerProps, minWidth: number) {
  const { elementId, gridSize } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();
  const toWidth = ({ width }: DraggedSize) => ({ width: Math.max(width, minWidth) });

  const resizeHandle = shouldShowResizeHandle(props) && (
    <ElementResizeHandle
      {...{ elementId, gridSize, setTempSize }}
      setElementSize={(size, { transactionId }) =>
        dispatch(updateElement({ id: elementId, changes: toWidth(size), transactionId }))
      }
      handleDoubleClick={() => dispatch(updateElement({ id: elementId, changes: { width: null } }))}
    />
  );
  return { tempSize: draggedSize && toWidth(draggedSize), resizeHandle };
}
