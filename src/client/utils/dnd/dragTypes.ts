import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';

export const LINE_EDGE_DND_TYPE = 'LINE_EDGE';
export const LINE_CONTROL_POINT_DND_TYPE = 'LINE_CONTROL_POINT';

export type DragType = string | symbol | null;

/** While a drag of one of these types runs, the workspace carries the class `workspace-dragging-<suffix>`. */
export const DRAG_TYPE_CLASS_SUFFIXES: Readonly<Record<string, string>> = {
  [ELEMENT_DND_TYPE]: 'element',
  [LINE_EDGE_DND_TYPE]: 'line-edge',
  [LINE_CONTROL_POINT_DND_TYPE]: 'line-control-point',
};

export const isDraggingLineEdge = (itemType: DragType) => itemType === LINE_EDGE_DND_TYPE;
export const isDraggingLineControlPoint = (itemType: DragType) => itemType === LINE_CONTROL_POINT_DND_TYPE;
