import { type ReactNode, useEffect, useState } from 'react';
import { useDragLayer } from 'react-dnd';
import { isNativeDrag } from '../../element/dnd/dropPredicates.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { isAttachModeSelector, isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { isEditableSelector } from '../workspaceSelector.ts';
import './MainLayout.scss';

/** Tells of a drag a frame late: the browser cancels one under which the page changes in the moment of its start. */
function useIsDragCommitted(isDragging: boolean) {
  const [isCommitted, setIsCommitted] = useState(false);

  useEffect(() => {
    if (!isDragging) return setIsCommitted(false);
    const frame = requestAnimationFrame(() => setIsCommitted(true));
    return () => cancelAnimationFrame(frame);
  }, [isDragging]);

  return isDragging && isCommitted;
}

/** Reads the drag state itself, so that a drag does not redraw the sections that it is given. */
export function MainLayout({
  canvasComponent,
  inboxComponent,
}: Record<'canvasComponent' | 'inboxComponent', ReactNode>) {
  const isEditable = useAppSelector(isEditableSelector);
  const isInboxOpen = useAppSelector(getIsInboxOpen);
  const isDragging = useAppSelector(isDraggingSelector);
  const isAttachMode = useAppSelector(isAttachModeSelector);
  const isDragCommitted = useIsDragCommitted(isDragging);
  const isDraggedFromOutside = useDragLayer(isNativeDrag);

  const className = classNames('Main', isEditable ? 'editable' : 'not-editable no-toolbar', {
    'inbox-open': isInboxOpen,
    'is-dragging': isDragging,
    'is-dragging-commit': isDragCommitted || isDraggedFromOutside,
    'ws-is-attach-mode': isDragCommitted && isAttachMode,
  });

  return (
    <main className={className}>
      <div className="canvas-section">{canvasComponent}</div>
      <div className="inbox-section">{inboxComponent}</div>
    </main>
  );
}
