import type { DropTargetMonitor } from 'react-dnd';
import type { DropHoverType } from '#common/elements/elementConstants.ts';
import type { ElementLocation, ImQVElement } from '#common/elements/elementModel.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

/** One record for the whole drag. Drop targets write `hoveredTypesRegistry` and their places; the rest stays as it is. */
export type ElementDragItem = {
  /** The grabbed element; in a creation drag, the one that is still to be created. */
  element: ImQVElement;
  /** The dragged elements, back to front: a canvas stacks them in this order when they are dropped. */
  draggedElements: ImQVElement[];
  draggedElementIds: string[];
  /** What lies at the ends of dragged lines. It follows them on its own canvas, and goes nowhere else. */
  lineEnds?: ImQVElement[];
  /** The way from the grab point to each element's top left corner, in pixels at zoom 1. */
  unscaledElementOffsetsMap?: Record<string, Point>;
  /** In a creation drag, the way from the corner of the dragged tool to the corner of the new element. */
  scaledCustomDragOffset?: Point;
  zoomScaleOnDragSource: number;
  /** What the drag is over, by the id of the drop target. */
  hoveredTypesRegistry: Record<string | symbol, DropHoverType | undefined>;
  fromList?: boolean;
  /** The place in the hovered list. */
  index?: number;
  /** Where a comment would be pinned to the hovered element. */
  pinLocation?: ElementLocation;
  dragStartTimestamp: number;
  disableDragPreview?: boolean;
};

/** What a drop target may meet: drags of files, texts and addresses lack the fields of an element drag. */
export type DragItem = Partial<ElementDragItem> & { files?: File[]; dataTransfer?: DataTransfer };

export type ElementDropResult = {
  /** On a canvas, the point to which each element adds its own offset. Elsewhere, the location of every element. */
  location?: ElementLocation;
  zoomScaleOnDropTarget?: number;
  /** The elements that the target takes. The others stay where they are. */
  acceptedElementIds?: string[];
  /** Whether a new to-do list is put around a bare to-do, which the target cannot hold. */
  wrapInTaskList?: boolean;
  /** Whether the target takes the to-dos of the dragged lists in place of the lists. */
  unwrapTaskLists?: boolean;
};

export type DropMonitor = DropTargetMonitor<DragItem, ElementDropResult>;

export type DropFn<Props> = (props: Props, monitor: DropMonitor, node: HTMLElement) => ElementDropResult | undefined;
export type LocationFn<Props> = (props: Props, monitor: DropMonitor, node: HTMLElement) => ElementLocation;
