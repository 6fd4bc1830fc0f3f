import { useState } from 'react';
import { ELEMENT_DEFAULT_WIDTH, STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import { getMedia, getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { getAspectRatio } from '../../components/images/aspectRatioUtils.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from './ElementResizeHandle.tsx';
import type { DraggedSize } from './resizeGesture.ts';

const MIN_FRAME_HEIGHT = 8;

/**
 * Resizes an element whose height follows from its content, and the frame of its media if that takes any height.
 * A double click on the handle gives the default width.
 */
export function useWidthResizing(props: ElementContainerProps, minWidth: number, isFrameFree = false) {
  const { element, elementId, gridSize } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();

  function toChanges({ heightChange = 0, ...dragged }: DraggedSize) {
    const width = Math.max(dragged.width, minWidth);
    const media = getMedia(element);
    const ratio = isFrameFree && getAspectRatio(media);
    if (!ratio) return { width };

    const height = Math.max((getWidth(element) ?? ELEMENT_DEFAULT_WIDTH) / ratio + heightChange, MIN_FRAME_HEIGHT);
    const frame = { width: width * STORED_PIXELS_PER_GRID_UNIT, height: height * STORED_PIXELS_PER_GRID_UNIT };
    return { width, media: { ...media, ...frame } };
  }

  const resizeHandle = shouldShowResizeHandle(props) && (
    <ElementResizeHandle
      {...{ elementId, gridSize, isFrameFree, setTempSize }}
      setElementSize={(size, { transactionId }) =>
        dispatch(updateElement({ id: elementId, changes: toChanges(size), transactionId }))
      }
      handleDoubleClick={() => dispatch(updateElement({ id: elementId, changes: { width: null } }))}
    />
  );
  return { tempSize: draggedSize && toChanges(draggedSize), resizeHandle };
}
