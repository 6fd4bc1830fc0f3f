import type { Backend, BackendFactory } from 'dnd-core';
import { HTML5Backend } from 'react-dnd-html5-backend';
import { logger } from '../../logger/logger.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { TouchConnections, TouchSourceOptions } from './touch/touchDragging.ts';

/** Lasts until the signal aborts. */
function enableTouchWhenNeeded(connections: TouchConnections, signal: AbortSignal) {
  const enable = () =>
    loadOnceServed(() => import('./touch/touchDragging.ts')).then(
      ({ listenForTouchDrags }) => listenForTouchDrags(connections, signal),
      (error) => logger.warn('Dragging by touch could not be loaded:', error),
    );

  // The listener comes ahead of the first touch where possible: one that began without it goes on scrolling.
  if (navigator.maxTouchPoints > 0) void enable();
  else window.addEventListener('touchstart', enable, { once: true, passive: true, signal });
}

/** A drag may open another board. Its end is then told only to the node that has left the page with the old one. */
function passOnEndOfRemovedSources(signal: AbortSignal) {
  const follow = ({ target }: DragEvent) =>
    target?.addEventListener(
      'dragend',
      () => {
        if (!(target as Node).isConnected) window.dispatchEvent(new DragEvent('dragend'));
      },
      { once: true },
    );
  window.addEventListener('dragstart', follow, { signal, capture: true });
}

const MOUSE_PRESS = { pointerId: 1, pointerType: 'mouse', isPrimary: true, bubbles: true, cancelable: true };

/** WebKit ends a drag without a `pointerup`. It takes the mouse to be down still, and the next press has no `pointerdown`. */
function addMissingPress(signal: AbortSignal) {
  const options = { signal, capture: true };
  let isMissing = false;
  window.addEventListener('dragstart', () => (isMissing = true), options);
  window.addEventListener('pointerdown', () => (isMissing = false), options);
  window.addEventListener(
    'mousedown',
    ({ target, clientX, clientY, button, buttons, shiftKey, ctrlKey, altKey, metaKey }) => {
      const press = { ...MOUSE_PRESS, clientX, clientY, button, buttons, shiftKey, ctrlKey, altKey, metaKey };
      if (isMissing) target?.dispatchEvent(new PointerEvent('pointerdown', press));
    },
    options,
  );
}

/** WebKit lets the press that has begun a drag select text as well, from where it was up to the pointer. */
function keepFromSelecting(signal: AbortSignal) {
  let isDragging = false;
  // The end of a drag whose source has gone may go untold, but the next press tells that it is over.
  for (const type of ['dragstart', 'drop', 'dragend', 'mousedown']) {
    window.addEventListener(type, () => (isDragging = type === 'dragstart'), { signal, capture: true });
  }
  window.addEventListener('selectstart', (event) => isDragging && event.preventDefault(), { signal });
}

/** Firefox drags a picture with its address, but without the file. */
const isTextDrag = ({ types }: DataTransfer) =>
  types.includes('text/plain') && !types.some((type) => /^(Files|application\/(json|x-moz-nativeimage))$/.test(type));

/** Whether text is being dragged out of, over or into a field. The library would take it for a new note. */
function isTextInField({ target, dataTransfer }: DragEvent) {
  const element = target instanceof Element ? target : (target as Node).parentElement;
  return !!dataTransfer && !!element?.matches(':read-write') && isTextDrag(dataTransfer);
}

/** The window, with all drags but those that a text field sees to. */
function createDragRoot() {
  const heard = new Map<unknown, EventListener>();
  return {
    addEventListener(type: string, listen: EventListener, capture?: boolean) {
      const hear = (event: Event) => {
        if (event instanceof DragEvent) {
          if (isTextInField(event)) return;
          // The library leaves the pointer promising a copy of a file also where nothing takes it.
          if (type === 'dragover' && event.dataTransfer) event.dataTransfer.dropEffect = 'none';
        }
        listen(event);
      };
      heard.set(listen, hear);
      window.addEventListener(type, hear, capture);
    },
    removeEventListener(type: string, listen: EventListener, capture?: boolean) {
      window.removeEventListener(type, heard.get(listen) ?? listen, capture);
    },
  };
}

/** The browser's own dragging for a mouse and for what comes from other programs, and ours for a finger or a pen. */
export const createSwitchingBackend: BackendFactory = (manager, context): Backend => {
  const html5 = HTML5Backend(manager, context, { rootElement: createDragRoot() as unknown as Node });
  const connections: TouchConnections = { manager, sources: new Map(), targets: new Map() };
  let touch: AbortController | undefined;

  return {
    setup() {
      html5.setup();
      touch = new AbortController();
      enableTouchWhenNeeded(connections, touch.signal);
      passOnEndOfRemovedSources(touch.signal);
      addMissingPress(touch.signal);
      keepFromSelecting(touch.signal);
    },

    teardown() {
      touch?.abort();
      html5.teardown();
    },

    connectDragSource(sourceId: string, node: Element, options?: TouchSourceOptions) {
      const disconnect = html5.connectDragSource(sourceId, node, options);
      connections.sources.set(sourceId, { ...options, node });
      return () => {
        connections.sources.delete(sourceId);
        disconnect();
      };
    },

    connectDropTarget(targetId: string, node: Element) {
      const disconnect = html5.connectDropTarget(targetId, node);
      connections.targets.set(targetId, { node });
      return () => {
        connections.targets.delete(targetId);
        disconnect();
      };
    },

    connectDragPreview: (sourceId, node, options) => html5.connectDragPreview(sourceId, node, options),
    profile: () => html5.profile(),
  };
};
