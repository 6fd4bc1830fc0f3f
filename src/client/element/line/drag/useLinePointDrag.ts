import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import { measurementsRegistry } from '#client/components/measurementsStore/measurementsRegistry.ts';
import { hapticsImpactLight, hapticsImpactMedium } from '#client/hybridApp/hapticsUtils.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import type { ImQVElement, LineEdge } from '#common/elements/elementModel.ts';
import { withContentChanges } from '#common/elements/elementRecord.ts';
import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import { getLineEdge } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, translate } from '#common/maths/geometry/point.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { LINE_POINT_DRAG_START } from '../lineUiConstants.ts';
import { getPlanePosition } from '../utils/elementOutline.ts';
import { clientPointToPlane } from './clientPointToPlane.ts';
import { type DraggedEdge, getDraggedControl, getDraggedEdge } from './draggedEdge.ts';
import { createEdgeTargetWatcher } from './edgeTargetWatcher.ts';
import { trackLinePointDrag } from './trackLinePointDrag.ts';

type LinePointDrag = (DraggedEdge & { grip: LineEdgeName }) | { grip: 'control'; control: Point | null };

type Drops = {
  onDropEdge: (edge: LineEdgeName, newPosition: LineEdge) => void;
  onDropControl?: (control: Point | null) => void;
};

const getChanges = (drag: LinePointDrag) =>
  drag.grip === 'control' ? { control: drag.control } : { [drag.grip]: drag.newPosition };

/** The drag of an edge or of the bend. It redraws this line alone, and reaches the store as one change. */
export function useLinePointDrag(line: ImQVElement, drops: Drops) {
  const store = useAppStore();
  const latest = useUpdatedRef({ line, ...drops });
  const [drag, setDrag] = useState<LinePointDrag>();
  const cancelRef = useRef<() => void>(undefined);

  // Somebody else may take the line away in the middle of a drag.
  useEffect(() => () => cancelRef.current?.(), []);

  const getSetting = () => ({ elements: getElements(store.getState()), gridSize: getGridSize(store.getState()) });

  function finish(last: LinePointDrag) {
    if (last.grip === 'control') return latest.current.onDropControl?.(last.control);
    if (last.ignore) return;
    latest.current.onDropEdge(last.grip, last.newPosition);
    if (last.newPosition.fixed) sendFeatureEvent('Attached line', 'ATTACHED_LINE');
  }

  /** `heldPoint` keeps its distance from the pointer, as the middle of a label does that is held at its side. */
  function startDrag(event: PointerEvent, grip: LinePointDrag['grip'], heldPoint?: Point) {
    const viewport = measurementsRegistry.getCanvasViewportDomElement();
    if (!viewport || event.button !== 0 || !event.isPrimary) return;

    const toLineFrame = (pointer: Point) =>
      difference(
        getPlanePosition(latest.current.line, getSetting().gridSize),
        clientPointToPlane(store.getState(), viewport, pointer),
      );
    const pressed = toLineFrame(getClientPoint(event));
    const hold = difference(pressed, heldPoint ?? pressed);
    const target = createEdgeTargetWatcher(store, viewport, () => gesture.refresh());
    let last: LinePointDrag | undefined;

    function getDrag(pointer: Point, shouldSnapToAngle: boolean): LinePointDrag {
      const { line } = latest.current;
      const point = translate(hold, toLineFrame(pointer));
      if (grip === 'control') return { grip, control: getDraggedControl(line, point, getSetting()) };
      const edgeDrag = { line, edge: grip, point, shouldSnapToAngle, ...target.follow(pointer) };
      return { grip, ...getDraggedEdge(edgeDrag, getSetting()) };
    }

    cancelRef.current?.();
    const gesture = trackLinePointDrag({
      press: event.nativeEvent,
      viewport,
      onStart() {
        if (grip === 'control') hapticsImpactLight();
        else hapticsImpactMedium();
        store.dispatch({ type: LINE_POINT_DRAG_START });
        const { fixed, elementId } = grip === 'control' ? {} : getLineEdge(line, grip);
        if (fixed && elementId) target.startInside(elementId);
      },
      onMove(pointer, shiftKey) {
        last = getDrag(pointer, shiftKey);
        setDrag(last);
      },
      onEnd(isDropped) {
        target.leave();
        setDrag(undefined);
        if (isDropped && last) finish(last);
      },
    });
    cancelRef.current = gesture.cancel;
  }

  return { drag, startDrag, shownLine: drag ? withContentChanges(line, getChanges(drag)) : line };
}
