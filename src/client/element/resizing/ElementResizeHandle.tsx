import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useZoomContext } from '../../canvas/zoom/zoomContext.ts';
import { shiftNeighbours } from '../../components/collision/collisionActions.ts';
import { IconLight } from '../../components/icons/Icon.tsx';
import { forceElementsMeasurements } from '../../components/measurementsStore/forceMeasurementsActions.ts';
import { syncedMeasurements } from '../../components/measurementsStore/syncedMeasurements.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { preventFling } from '../../utils/dom/touchEventUtil.ts';
import { yieldToDoubleClick } from '../../utils/dom/yieldToDoubleClick.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { type DraggedSize, trackResizeGesture } from './resizeGesture.ts';
import { endElementResizing, startElementResizing } from './resizingActions.ts';
import './ElementResizeHandle.scss';

export type ElementResizeHandleProps = {
  elementId: string;
  gridSize: number;
  /** Whether a drag changes the height of what the element frames, also without Shift. */
  isFrameFree?: boolean;
  /** The size to draw while the drag lasts; nothing when it is over. */
  setTempSize: (size?: DraggedSize) => void;
  /** Saves the finished size, which the element's node still shows. */
  setElementSize: (size: DraggedSize, gesture: { node: Element; transactionId: number }) => void;
  handleDoubleClick?: () => void;
};

/** Whether an element has a handle. Most types show it on a canvas, for the one selected element. */
export const shouldShowResizeHandle = (props: ElementContainerProps) =>
  props.isSingleSelected && props.isEditable && !props.isLocked && !props.isEditing && !props.inList;

function useResizeGesture(props: ElementResizeHandleProps) {
  const { dispatch, getState } = useAppStore();
  const latest = useUpdatedRef({ ...props, ...useZoomContext() });
  const cancelRef = useRef<() => void>(undefined);

  // Somebody else may lock the element, or take it away, in the middle of a drag.
  useEffect(() => () => cancelRef.current?.(), []);

  return (event: PointerEvent) => {
    const node = event.currentTarget.closest('.Element');
    if (!node || event.button !== 0 || !event.isPrimary) return;

    const { elementId, isFrameFree, setTempSize } = props;
    const previousSize = syncedMeasurements[elementId];

    function save(size: DraggedSize, node: Element) {
      const transactionId = getGestureTransactionId(getState());
      flushSync(() => setTempSize(size));
      flushSync(() => {
        latest.current.setElementSize(size, { node, transactionId });
        setTempSize(undefined);
      });
      // The neighbours make way once, for the whole drag.
      dispatch(forceElementsMeasurements([elementId]));
      const newSize = syncedMeasurements[elementId];
      if (previousSize && newSize) dispatch(shiftNeighbours({ elementId, previousSize, newSize, transactionId }));
    }

    event.currentTarget.setPointerCapture?.(event.pointerId);
    preventFling(event);
    cancelRef.current?.();
    cancelRef.current = trackResizeGesture({
      press: event.nativeEvent,
      isFrameFree,
      // A tip that hangs from the sheet is no part of its size.
      node: event.currentTarget.closest('.ElementSheet') ?? node,
      getUnitPx: () => latest.current.gridSize * latest.current.getContextZoomScale(),
      onStart: () => dispatch(startElementResizing(elementId)),
      onChange: setTempSize,
      onEnd(size) {
        if (size) save(size, node);
        else setTempSize(undefined);
        // The resize ends only after the click that follows the release.
        setTimeout(() => dispatch(endElementResizing()));
      },
    });
  };
}

/** The grip in an element's corner. The drag redraws that element alone, and reaches the store as one change. */
export function ElementResizeHandle(props: ElementResizeHandleProps) {
  const handlePointerDown = useResizeGesture(props);

  function handleDoubleClick(event: MouseEvent) {
    event.stopPropagation();
    props.handleDoubleClick?.();
  }

  // The press is the handle's own, so the click that ends a resize selects nothing, wherever it falls.
  const events = {
    onPointerDown: handlePointerDown,
    onMouseDown: markEventAsHandled,
    onClick: stopEventPropagation,
    onDoubleClick: handleDoubleClick,
  };

  return (
    <div ref={yieldToDoubleClick} className="ElementResizeHandle" data-no-drag {...events}>
      <IconLight name="element-resize-handle" />
    </div>
  );
}
