import { useState } from 'react';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import { getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from './ElementResizeHandle.tsx';
import type { DraggedSize } from './resizeGesture.ts';

/**
 * For an element whose height follows from its content.
 * A double click on the handle gives the default width, and from there the natural width of the element's picture.
 */
export function useWidthResizing(props: ElementContainerProps, minWidth: number, naturalWidth?: number) {
  const { element, elementId, gridSize } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();
  const toWidth = ({ width }: DraggedSize) => ({ width: Math.max(width, minWidth) });
  const isDefault = (getWidth(element) ?? ELEMENT_DEFAULT_WIDTH) === ELEMENT_DEFAULT_WIDTH;
  const otherWidth = (isDefault && naturalWidth) || null;

  const resizeHandle = shouldShowResizeHandle(props) && (
    <ElementResizeHandle
      {...{ elementId, gridSize, setTempSize }}
      setElementSize={(size, { transactionId }) =>
        dispatch(updateElement({ id: elementId, changes: toWidth(size), transactionId }))
      }
      handleDoubleClick={() => dispatch(updateElement({ id: elementId, changes: { width: otherWidth } }))}
    />
  );
  return { tempSize: draggedSize && toWidth(draggedSize), resizeHandle };
}
