import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { DragSnapMode } from './dndConstants.ts';

type DragState = {
  /** The way from the grabbed element's top left corner to the pointer, at the zoom of the source. */
  scaledGrabOffset: Point | null;
  maxDraggedElementDimension: number;
  /** Where the grabbed element's corner is drawn, and how far that lags behind where it is heading. */
  groupPosition: Point | null;
  targetOffset: Point | null;
  elementRotation: Point | null;
  shadowIntensity: number;
  snapMode: DragSnapMode;
  lastTimestamp: number | null;
};

const LONG_HOVER_NAVIGATION_MS = SECOND;

const initialState: DragState = {
  scaledGrabOffset: null,
  maxDraggedElementDimension: 0,
  groupPosition: null,
  targetOffset: null,
  elementRotation: null,
  shadowIntensity: 0,
  snapMode: DragSnapMode.NONE,
  lastTimestamp: null,
};

/** What changes with every frame of a drag. It stays out of the store, so that reading and writing it draws nothing. */
export const dragAndDropState = { ...initialState, isPerformingLongHoverNavigation: false };

export function updateDragAndDropStateSingletonFromDragLayerData(frame: Partial<DragState>, timestamp: number) {
  Object.assign(dragAndDropState, frame, { lastTimestamp: timestamp });
}

export function clearDragAndDropStateSingleton() {
  Object.assign(dragAndDropState, initialState);
}

export const getDragDimension = () => dragAndDropState.maxDraggedElementDimension;

export function updateDragDimension({ width, height }: { width: number; height: number }) {
  dragAndDropState.maxDraggedElementDimension = Math.max(getDragDimension(), width, height);
}

let longHoverTimer: ReturnType<typeof setTimeout> | undefined;

function clearPerformingLongHoverNavigation() {
  clearTimeout(longHoverTimer);
  dragAndDropState.isPerformingLongHoverNavigation = false;
}

export function markPerformingLongHoverNavigation() {
  clearTimeout(longHoverTimer);
  dragAndDropState.isPerformingLongHoverNavigation = true;
  longHoverTimer = setTimeout(clearPerformingLongHoverNavigation, LONG_HOVER_NAVIGATION_MS);
}
