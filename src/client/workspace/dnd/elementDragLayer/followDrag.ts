import type { DragDropMonitor } from 'dnd-core';
import { compact } from 'es-toolkit';
import { canvasZoomScaleSelector } from '#client/canvas/store/canvasZoomSelector.ts';
import { chooseSnapMode, getSnapCorrection } from '#client/element/dnd/axisLock.ts';
import { type DragInterpolationStyle, DragSnapMode, UNINTERACTABLE } from '#client/element/dnd/dndConstants.ts';
import type { ElementDragItem } from '#client/element/dnd/dndTypes.ts';
import {
  dragAndDropState,
  getDragDimension,
  updateDragAndDropStateSingletonFromDragLayerData,
} from '#client/element/dnd/dragAndDropStateSingleton.ts';
import { NO_DRAG_OFFSET } from '#client/element/dnd/dragPositionUtils.ts';
import type { AppStore } from '#client/store/createAppStore.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getIsReplaceModeActive } from '#client/utils/dnd/draggingSelector.ts';
import { getIsAxisLockedDrag } from '#client/utils/dnd/modifierKeys/modifierKeySelector.ts';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, translate } from '#common/maths/geometry/point.ts';
import {
  getHasOutstandingChanges,
  getInterpolatedState,
  type InterpolatedDragState,
  STANDARD_FRAME_TIME_MS,
} from './dragPhysics.ts';

export type DragFrame = InterpolatedDragState & { hoveredTypes: string[]; zoomScaleOnHoveredTarget: number };

type Drag = {
  monitor: DragDropMonitor;
  store: Pick<AppStore, 'getState' | 'subscribe'>;
  item: ElementDragItem;
  style: DragInterpolationStyle;
  isTouch: boolean;
};

const LIST_ZOOM_SCALE = 1;

/** What lies under the pointer. Over nothing that takes the drop, the preview keeps its size. */
function getHover({ monitor, item }: Drag, state: RootState, lastZoomScale: number) {
  const targetIds = monitor.getTargetIds().filter((id) => monitor.canDropOnTarget(id));
  const types = compact(targetIds.map((id) => item.hoveredTypesRegistry[id]));
  if (types.length === 0) return { hoveredTypes: [UNINTERACTABLE], zoomScaleOnHoveredTarget: lastZoomScale };

  return {
    hoveredTypes: getIsReplaceModeActive(state) ? [...types, DropHoverType.IMAGE] : types,
    zoomScaleOnHoveredTarget: types.includes(DropHoverType.CANVAS) ? canvasZoomScaleSelector(state) : LIST_ZOOM_SCALE,
  };
}

/** Shift keeps an element in the row or the column in which it stood on the canvas. */
function getSnapMode({ item }: Drag, state: RootState, movement: Point) {
  const stoodOnCanvas = isElementOnCanvas(item.element) && !item.scaledCustomDragOffset;
  return stoodOnCanvas && getIsAxisLockedDrag(state) ? chooseSnapMode(movement) : DragSnapMode.NONE;
}

function computeFrame(drag: Drag, pointer: Point, previous: DragFrame | undefined, dt: number) {
  const { monitor, item, style, isTouch } = drag;
  const state = drag.store.getState();
  const movement = monitor.getDifferenceFromInitialOffset() ?? NO_DRAG_OFFSET;
  const snapMode = getSnapMode(drag, state, movement);
  const corner = difference(dragAndDropState.scaledGrabOffset ?? NO_DRAG_OFFSET, pointer);
  const target = translate(getSnapCorrection(snapMode, movement), corner);

  return {
    motion: getInterpolatedState({ style, previous, target, movement, size: getDragDimension(), isTouch, dt }),
    hover: getHover(drag, state, previous?.zoomScaleOnHoveredTarget ?? item.zoomScaleOnDragSource),
    snapMode,
  };
}

/** Calls `draw` now and for every frame in which the preview changes. Answers the function that stops it. */
export function followDrag(drag: Drag, draw: (frame: DragFrame) => void) {
  let previous: DragFrame | undefined;
  let request: number | undefined;

  const step = (dt: number) => {
    request = undefined;
    const pointer = drag.monitor.getClientOffset();
    if (!pointer) return;

    const time = performance.now();
    const { motion, hover, snapMode } = computeFrame(drag, pointer, previous, dt);
    updateDragAndDropStateSingletonFromDragLayerData({ ...motion, snapMode }, time);
    previous = { ...motion, ...hover };
    draw(previous);

    if (getHasOutstandingChanges(motion)) request = requestAnimationFrame(() => step(performance.now() - time));
  };

  // The backend reports the pointer from inside an animation frame. Waiting for another would make the preview lag.
  const wake = () => {
    if (request === undefined) step(STANDARD_FRAME_TIME_MS);
  };
  wake();
  const unsubscribe = drag.monitor.subscribeToOffsetChange(wake);
  let isReplacing = getIsReplaceModeActive(drag.store.getState());
  const stopWatching = drag.store.subscribe(() => {
    if (isReplacing === getIsReplaceModeActive(drag.store.getState())) return;
    // Replacing begins while the pointer rests, and the preview must not cover what is said of it.
    isReplacing = !isReplacing;
    wake();
  });

  return () => {
    unsubscribe();
    stopWatching();
    if (request !== undefined) cancelAnimationFrame(request);
  };
}
