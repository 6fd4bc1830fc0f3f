import { type RefObject, useEffect } from 'react';
import { addDraggableNode } from './draggableNodes.ts';
import { markIfDragged } from './elementDragUtils.ts';

type ElementStates = Partial<
  Record<'isEditable' | 'isEditing' | 'isEditingChild' | 'documentMode' | 'isFocusedForegroundElement', boolean>
>;

export const shouldAttachDragSource = (states: ElementStates) =>
  Boolean(states.isEditable) &&
  !states.isEditing &&
  !states.isEditingChild &&
  !states.documentMode &&
  !states.isFocusedForegroundElement;

type DragSourceProps = { elementId: string; nodeRef: RefObject<Element | null>; canDrag: boolean };

/**
 * Lets an element be dragged by the node. That costs one entry in a map: all elements share one drag source
 * (`useSharedElementDragSource`), and the drag layer sets the classes of those that are dragged.
 */
export function useElementDragSource({ elementId, nodeRef, canDrag }: DragSourceProps) {
  useEffect(() => {
    const node = nodeRef.current;
    if (!node || !canDrag) return undefined;
    markIfDragged(elementId, node);
    return addDraggableNode(node, elementId);
  }, [elementId, nodeRef, canDrag]);
}
