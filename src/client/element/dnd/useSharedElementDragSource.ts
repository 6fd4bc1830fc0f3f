import type { DragDropManager, DragSource } from 'dnd-core';
import { useEffect } from 'react';
import { useDragDropManager } from 'react-dnd';
import { getEmptyImage } from 'react-dnd-html5-backend';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { rememberPress } from '../../utils/dom/yieldToDoubleClick.ts';
import { getPermissionsAround } from '../../workspace/rootList/rootListSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { TOUCH_START_DELAY } from './dndConstants.ts';
import { findDraggable, type Grab, watchDraggableNodeRemoval } from './draggableNodes.ts';
import { canMoveElement, getDraggedElementsThunk, getLineEnds } from './draggedElements.ts';
import { beginDrag, finishDrag } from './dragLifecycleActions.ts';
import { NO_DRAG_OFFSET } from './dragPositionUtils.ts';
import { buildElementDragItem } from './elementDragItem.ts';
import { dropElements } from './elementDropActions.ts';

function createElementSource(store: AppStore, getGrabbedId: () => string | undefined): DragSource {
  const getGrabbedElement = () => getElements(store.getState()).get(getGrabbedId() ?? '');

  return {
    canDrag() {
      const element = getGrabbedElement();
      return element !== undefined && canMoveElement(element, getPermissionsAround(store.getState(), element));
    },

    isDragging: (monitor, sourceId) => monitor.getSourceId() === sourceId,

    beginDrag(monitor) {
      const element = getGrabbedElement();
      if (!element) return undefined;

      const state = store.getState();
      const permissions = getPermissionsAround(state, element);
      const draggedElements = store.dispatch(getDraggedElementsThunk({ grabbedElement: element, permissions }));
      const lineEnds = getLineEnds(state, draggedElements, permissions);
      const { item, scaledGrabOffset } = buildElementDragItem(state, {
        element,
        draggedElements,
        lineEnds,
        initialClientOffset: monitor.getInitialClientOffset() ?? NO_DRAG_OFFSET,
        initialSourceClientOffset: monitor.getInitialSourceClientOffset() ?? NO_DRAG_OFFSET,
      });
      store.dispatch(beginDrag({ ids: [...item.draggedElementIds, ...getElementIds(lineEnds)], scaledGrabOffset }));
      return item;
    },

    endDrag(monitor) {
      const item = monitor.getItem();
      store.dispatch(finishDrag(monitor.getDropResult(), (result) => store.dispatch(dropElements(item, result))));
    },
  };
}

function connectSharedSource(manager: DragDropManager, store: AppStore) {
  const backend = manager.getBackend();
  let held: (Grab & { disconnect: () => void }) | undefined;

  const source = createElementSource(store, () => held?.elementId);
  const sourceId = manager.getRegistry().addSource(ELEMENT_DND_TYPE, source);
  const disconnectPreview = backend.connectDragPreview(sourceId, getEmptyImage());

  const release = () => {
    held?.disconnect();
    held = undefined;
  };

  const hold = (event: PointerEvent) => {
    release();
    rememberPress(event);
    const grab = findDraggable(event.target);
    if (!grab) return;
    const disconnect = backend.connectDragSource(sourceId, grab.node, { delayTouchStart: TOUCH_START_DELAY });
    held = { ...grab, disconnect };
  };

  // A node that can no longer be dragged is let go: the press that started its editing can then select text.
  const stopWatching = watchDraggableNodeRemoval((node) => {
    if (node === held?.node) release();
  });
  window.addEventListener('pointerdown', hold, true);

  return () => {
    window.removeEventListener('pointerdown', hold, true);
    stopWatching();
    release();
    disconnectPreview();
    manager.getRegistry().removeSource(sourceId);
  };
}

/**
 * The one drag source of all elements. It is connected to an element when the pointer goes down on it, and outlives
 * that element's view, so a drag goes on when another board opens beneath it.
 */
export function useSharedElementDragSource() {
  const manager = useDragDropManager();
  const store = useAppStore();
  useEffect(() => connectSharedSource(manager, store), [manager, store]);
}
