import { useState } from 'react';
import { ELEMENT_DEFAULT_WIDTH, STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getImage, getMedia, getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_MIN_WIDTH_GRID } from '#common/images/imageConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { getNaturalWidth, getShownAspectRatio } from './imageElementUtils.ts';

const MIN_FRAME_HEIGHT = 2;

/** The changes of a resize. The height follows the width; with Shift, the picture gets a frame that cuts it instead. */
function toChanges(element: MaybeElement, dragged: DraggedSize) {
  const width = Math.max(dragged.width, IMAGE_MIN_WIDTH_GRID);
  const ratio = getShownAspectRatio(element);
  if (dragged.heightChange === undefined || !ratio || !getImage(element)) return { width };

  const height = Math.round((getWidth(element) ?? ELEMENT_DEFAULT_WIDTH) / ratio) + dragged.heightChange;
  const media = {
    width: width * STORED_PIXELS_PER_GRID_UNIT,
    height: Math.max(height, MIN_FRAME_HEIGHT) * STORED_PIXELS_PER_GRID_UNIT,
  };
  return { width, media };
}

/** A double click takes the frame away. Without one it gives the default width, and then the picture's own. */
function getResetChanges(element: MaybeElement) {
  if (getMedia(element)) return { media: null };
  const naturalWidth = getImage(element)?.width;
  const isDefault = (getWidth(element) ?? ELEMENT_DEFAULT_WIDTH) === ELEMENT_DEFAULT_WIDTH;
  return { width: (isDefault && naturalWidth && getNaturalWidth(naturalWidth)) || null };
}

export function useImageResizing(props: ElementContainerProps) {
  const { element, elementId: id, gridSize } = props;
  const dispatch = useAppDispatch();
  const [draggedSize, setTempSize] = useState<DraggedSize>();
  const temporary = draggedSize && toChanges(element, draggedSize);

  const resizeHandle = shouldShowResizeHandle(props) && (
    <ElementResizeHandle
      {...{ elementId: id, gridSize, setTempSize }}
      setElementSize={(size, { transactionId }) =>
        dispatch(updateElement({ id, changes: toChanges(element, size), transactionId }))
      }
      handleDoubleClick={() => dispatch(updateElement({ id, changes: getResetChanges(element) }))}
    />
  );
  return { tempSize: temporary && { width: temporary.width }, tempMediaSize: temporary?.media, resizeHandle };
}
