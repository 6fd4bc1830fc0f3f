import { useState } from 'react';
import { STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import type { ElementResizeHandleProps } from './ElementResizeHandle.tsx';
import type { DraggedSize } from './resizeGesture.ts';

type MediaResizingOptions = {
  /** The width divided by the height. A resize keeps it. */
  aspectRatio: number;
  /** The least size, in grid units. */
  minSize: Size;
};

/** Resizes an element whose height follows its width. Media sizes are in pixels of the large grid. */
export function useMediaResizing(props: ElementViewProps, { aspectRatio, minSize }: MediaResizingOptions) {
  const { elementId, element, gridSize } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();

  function toMediaSize(dragged: DraggedSize): Size {
    const units = Math.max(dragged.width, minSize.width, Math.ceil(minSize.height * aspectRatio));
    const width = units * STORED_PIXELS_PER_GRID_UNIT;
    return { width, height: width / aspectRatio };
  }

  function setMediaSize(size: Size, transactionId?: number) {
    const changes = { width: size.width / STORED_PIXELS_PER_GRID_UNIT, media: { ...getMedia(element), ...size } };
    dispatch(updateElement({ id: elementId, changes, transactionId }));
  }

  const handleProps: ElementResizeHandleProps = {
    elementId,
    gridSize,
    setTempSize,
    setElementSize: (size, { transactionId }) => setMediaSize(toMediaSize(size), transactionId),
  };

  const tempMediaSize = draggedSize && toMediaSize(draggedSize);
  const tempSize = tempMediaSize && { width: tempMediaSize.width / STORED_PIXELS_PER_GRID_UNIT };
  return { tempSize, tempMediaSize, setMediaSize, handleProps };
}
