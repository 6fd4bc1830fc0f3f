import { useCallback, useSyncExternalStore } from 'react';
import { useDragDropManager } from 'react-dnd';
import type { DragItem } from '../../element/dnd/dndTypes.ts';

/** What is being dragged. The view is drawn again when a drag starts or ends, never when it moves. */
export function useCurrentDrag() {
  const monitor = useDragDropManager().getMonitor();
  const subscribe = useCallback((onChange: () => void) => monitor.subscribeToStateChange(onChange), [monitor]);
  const item = useSyncExternalStore<DragItem | null>(subscribe, () => monitor.getItem());
  return { item, itemType: monitor.getItemType() };
}
