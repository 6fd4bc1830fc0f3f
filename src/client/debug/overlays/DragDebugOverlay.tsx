/*
 * Draws the offsets of a running drag as lines and points in an svg. The outer component reads the
 * switches from the store and mounts the inner one only if there are some; the inner one listens
 * to the drag monitor and turns each switch that is on into a marker.
 */
import { useDragLayer } from 'react-dnd';
import { scale } from '#common/maths/geometry/point.ts';
import type { DragItem } from '../../element/dnd/dndTypes.ts';
import { dragAndDropState } from '../../element/dnd/dragAndDropStateSingleton.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { DEBUG_TOOLS } from '../debugConstants.ts';
import type { DebugToolProperties } from '../debugReducer.ts';
import { debugToolProperties } from '../debugStateSelector.ts';
import { DebugUILineVector, DebugUIPoint } from './debugShapes.tsx';
import { DRAG_DEBUG_COLORS as COLORS } from './dragDebugColors.ts';

function DragMarkers({ switches }: { switches: DebugToolProperties }) {
  // These values change as the pointer moves, so this component renders again throughout a drag.
  const { item, pointer, source } = useDragLayer((monitor) => ({
    item: monitor.getItem<DragItem | null>(),
    pointer: monitor.getClientOffset(),
    source: monitor.getSourceClientOffset(),
  }));
  // The monitor answers null while nothing is dragged.
  if (!item || !pointer || !source) return null;

  // Read at render without a subscription, so a change shows with the next pointer move.
  const { scaledGrabOffset } = dragAndDropState;
  // At a zoom scale of 0.5, an element offset of x 40 becomes a vector of x -20, and its line runs
  // from 20 pixels right of the pointer to the pointer.
  const { scaledCustomDragOffset, unscaledElementOffsetsMap = {}, zoomScaleOnDragSource = 1 } = item;

  return (
    <svg className="DragDebugOverlay" aria-hidden>
      {switches.showElementOffset &&
        Object.entries(unscaledElementOffsetsMap).map(([id, offset]) => (
          <DebugUILineVector
            key={id}
            vector={scale(-zoomScaleOnDragSource, offset)}
            offset={pointer}
            color={COLORS.showElementOffset}
          />
        ))}
      {switches.showGrabOffset && scaledGrabOffset && (
        <DebugUILineVector vector={scaledGrabOffset} offset={pointer} color={COLORS.showGrabOffset} />
      )}
      {switches.showCustomDragOffset && scaledCustomDragOffset && (
        <DebugUILineVector
          vector={scale(-1, scaledCustomDragOffset)}
          offset={source}
          color={COLORS.showCustomDragOffset}
        />
      )}
      {switches.showSourceClientOffset && <DebugUIPoint offset={source} color={COLORS.showSourceClientOffset} />}
      {switches.showClientOffset && <DebugUIPoint offset={pointer} color={COLORS.showClientOffset} />}
    </svg>
  );
}

/** Follows the pointer only once a switch was touched, so that it does not slow the drags that are being profiled. */
export function DragDebugOverlay() {
  const switches = useAppSelector(debugToolProperties(DEBUG_TOOLS.DND));
  return switches && <DragMarkers switches={switches} />;
}
