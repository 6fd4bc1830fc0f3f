import type { DragDropMonitor } from 'dnd-core';
import { useMemo, useSyncExternalStore } from 'react';
import { useDragDropManager } from 'react-dnd';
import { measurementsRegistry } from '#client/components/measurementsStore/measurementsRegistry.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import type { GetState, RootState } from '#client/store/storeTypes.ts';
import { getDraggedIds } from '#client/utils/dnd/draggingSelector.ts';
import { getIsCopyDrag } from '#client/utils/dnd/modifierKeys/modifierKeySelector.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { LINE_EDGES } from '#common/lines/lineConstants.ts';
import { getEdgeBranch } from '#common/lines/linePropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, translate } from '#common/maths/geometry/point.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getSnapCorrection } from '../../dnd/axisLock.ts';
import type { DragItem } from '../../dnd/dndTypes.ts';
import { dragAndDropState } from '../../dnd/dragAndDropStateSingleton.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { getOutline } from '../utils/elementOutline.ts';
import type { GetDragOffset } from '../utils/lineAims.ts';
import { clientPointToPlane } from './clientPointToPlane.ts';

const getDraggedIdSet = createShallowSelector(getDraggedIds, (ids) => ids.toSet());

/** Whether a drag pulls at the line. A line that is dragged itself has a preview, and a copying drag moves nothing. */
function isPulledByDrag(state: RootState, line: ImQVElement) {
  const draggedIds = getDraggedIdSet(state);
  const isDragged = (element: ImQVElement) => draggedIds.has(getElementId(element) ?? '');
  if (draggedIds.isEmpty() || isDragged(line) || getIsCopyDrag(state)) return false;
  return LINE_EDGES.some((edge) => getEdgeBranch(getElements(state), line, edge).some(isDragged));
}

/** Where on the plane the pointer holds the dragged elements. */
function watchGrabPoint(monitor: DragDropMonitor, getState: GetState) {
  const viewport = measurementsRegistry.getCanvasViewportDomElement();
  let grabPoint: Point | undefined;

  function subscribe(onChange: () => void) {
    function update() {
      const [pointer, movement] = [monitor.getClientOffset(), monitor.getDifferenceFromInitialOffset()];
      if (!viewport || !pointer || !movement) return;
      const snapped = translate(getSnapCorrection(dragAndDropState.snapMode, movement), pointer);
      grabPoint = clientPointToPlane(getState(), viewport, snapped);
      onChange();
    }

    update();
    const unsubscribe = monitor.subscribeToOffsetChange(update);
    viewport?.addEventListener('scroll', update, { passive: true });
    return () => {
      unsubscribe();
      viewport?.removeEventListener('scroll', update);
    };
  }
  return { subscribe, getGrabPoint: () => grabPoint };
}

const AT_REST = { subscribe: () => () => {}, getGrabPoint: () => undefined };

/** Lets a line follow its elements while they are dragged, past the store. Nothing while they are not. */
export function useElementDragOffset(line: ImQVElement, gridSize: number): GetDragOffset | undefined {
  const monitor = useDragDropManager().getMonitor();
  const { getState } = useAppStore();
  const isPulled = useAppSelector((state) => isPulledByDrag(state, line));
  const watcher = useMemo(
    () => (isPulled ? watchGrabPoint(monitor, getState) : AT_REST),
    [isPulled, monitor, getState],
  );
  const grabPoint = useSyncExternalStore(watcher.subscribe, watcher.getGrabPoint);
  if (!grabPoint) return undefined;

  const item: DragItem | null = monitor.getItem();
  return (branch) => {
    const cornerOffsets = branch.map((element) => item?.unscaledElementOffsetsMap?.[getElementId(element) ?? '']);
    const draggedAt = cornerOffsets.findIndex(Boolean);
    const atRest = draggedAt < 0 ? undefined : getOutline(branch.slice(draggedAt), gridSize);
    return atRest && difference(atRest.box, translate(cornerOffsets[draggedAt], grabPoint));
  };
}
