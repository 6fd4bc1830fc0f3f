import type { ReactNode } from 'react';
import { DndProvider } from 'react-dnd';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { useSharedElementDragSource } from '../../element/dnd/useSharedElementDragSource.ts';
import { useDragModifierKeyTracking } from '../../utils/dnd/modifierKeys/useDragModifierKeyTracking.ts';

function DragManager() {
  useSharedElementDragSource();
  useDragModifierKeyTracking();
  return null;
}

export const WorkspaceDndProvider = ({ children }: { children?: ReactNode }) => (
  <DndProvider backend={HTML5Backend}>
    <DragManager />
    {children}
  </DndProvider>
);
