import { useEffect, useLayoutEffect, useRef } from 'react';
import { updateDragDimension } from '#client/element/dnd/dragAndDropStateSingleton.ts';
import { Element } from '#client/element/Element.tsx';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { appendDomClone, createElementDragPreviewShadows, shouldCloneElementType } from './previewDom.ts';

type ElementDragPreviewProps = {
  element: ImQVElement;
  /** The element as it is drawn on the board, if it is. */
  sourceNode?: HTMLElement;
  /** Given when a blank sheet will do for an element that is not drawn. */
  placeholderSize?: { width: number; height: number };
  currentBoardId: string;
  permissions: PermissionValue;
  gridSize: number;
};

/** A copy of the element's DOM where that is possible, since it is far cheaper than drawing the element anew. */
export function ElementDragPreview({ sourceNode, placeholderSize, ...elementProps }: ElementDragPreviewProps) {
  const { element } = elementProps;
  const boxRef = useRef<HTMLDivElement>(null);
  const clonedNode = shouldCloneElementType(element) ? sourceNode : undefined;

  useLayoutEffect(() => {
    const box = boxRef.current;
    if (!box) return undefined;
    const clone = clonedNode && appendDomClone(clonedNode, box);
    const removeShadows = createElementDragPreviewShadows(box);
    return () => {
      removeShadows();
      clone?.remove();
    };
  }, [clonedNode]);

  // The previews are measured once all of them are filled, so that they share one layout.
  useEffect(() => {
    const box = boxRef.current?.querySelector('.CommentThread') ?? boxRef.current;
    if (box) updateDragDimension(box.getBoundingClientRect());
  }, []);

  const renderContent = () =>
    placeholderSize && !sourceNode && !isLine(element) ? (
      <div className="placeholder drag-handle" style={placeholderSize} />
    ) : (
      <Element {...elementProps} elementId={getElementId(element) ?? ''} isPresentational isDragPreview />
    );

  return (
    <div ref={boxRef} className="ElementDragPreview">
      {!clonedNode && renderContent()}
    </div>
  );
}
