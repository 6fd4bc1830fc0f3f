import { useEffect } from 'react';
import { useDragDropManager } from 'react-dnd';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { ElementDropResult } from './dndTypes.ts';
import { endDragOperation } from './dragLifecycleActions.ts';

/** Ends drags of files and texts from outside, which have no source here that could do so. */
export function useOutsideDragEnd() {
  const dispatch = useAppDispatch();
  const monitor = useDragDropManager().getMonitor();

  useEffect(() => {
    let isFromOutside = false;
    let landing: ElementLocation | undefined;

    return monitor.subscribeToStateChange(() => {
      if (monitor.isDragging()) {
        isFromOutside = monitor.getItemType() !== ELEMENT_DND_TYPE;
        landing = (monitor.getDropResult() as ElementDropResult | null)?.location;
      } else if (isFromOutside) {
        isFromOutside = false;
        dispatch(endDragOperation(landing));
      }
    });
  }, [dispatch, monitor]);
}
