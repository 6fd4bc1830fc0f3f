/** The nodes by which elements can be dragged, with the id of the element of each. */
const elementIds = new WeakMap<Element, string>();

let onRemove: ((node: Element) => void) | undefined;

/** Adds a node, and answers the function that takes it out again. */
export function addDraggableNode(node: Element, elementId: string) {
  elementIds.set(node, elementId);
  return () => {
    elementIds.delete(node);
    onRemove?.(node);
  };
}

export function watchDraggableNodeRemoval(listener: (node: Element) => void) {
  onRemove = listener;
  return () => {
    onRemove = undefined;
  };
}

export type Grab = { node: Element; elementId: string };

const FOCUSED_TEXT = ':is(input, textarea, [contenteditable="true"]):focus';

/** The innermost draggable element around the target of an event. A text being typed, or a handle, drags nothing. */
export function findDraggable(target: EventTarget | null): Grab | undefined {
  if (!(target instanceof Element) || target.closest(`${FOCUSED_TEXT}, [data-no-drag]`)) return undefined;

  for (let node: Element | null = target; node; node = node.parentElement) {
    const elementId = elementIds.get(node);
    if (elementId) return { node, elementId };
  }
  return undefined;
}
