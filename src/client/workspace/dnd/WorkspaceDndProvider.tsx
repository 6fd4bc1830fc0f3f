import type { ReactNode } from 'react';
import { DndProvider } from 'react-dnd';
import { useOutsideDragEnd } from '../../element/dnd/useOutsideDragEnd.ts';
import { useSharedElementDragSource } from '../../element/dnd/useSharedElementDragSource.ts';
import { createSwitchingBackend } from '../../utils/dnd/createSwitchingBackend.ts';
import { useDragModifierKeyTracking } from '../../utils/dnd/modifierKeys/useDragModifierKeyTracking.ts';

function DragManager() {
  useSharedElementDragSource();
  useOutsideDragEnd();
  useDragModifierKeyTracking();
  return null;
}

export const WorkspaceDndProvider = ({ children }: { children?: ReactNode }) => (
  <DndProvider backend={createSwitchingBackend}>
    <DragManager />
    {children}
  </DndProvider>
);
