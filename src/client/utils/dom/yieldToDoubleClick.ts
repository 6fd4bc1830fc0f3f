import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export const DOUBLE_CLICK_MS = 500;

/** In pixels. A press that moves further has dragged the handle. */
const CLICK_TOLERANCE = 3;

let lastPress: Point = { x: -1, y: -1 };

export const rememberPress = ({ clientX, clientY }: MouseEvent) => {
  lastPress = { x: clientX, y: clientY };
};

const isOnLastPress = ({ clientX, clientY }: MouseEvent) =>
  Math.hypot(clientX - lastPress.x, clientY - lastPress.y) < CLICK_TOLERANCE;

function repeatBelow(handle: HTMLElement, event: MouseEvent, types: string[]) {
  handle.style.pointerEvents = 'none';
  const target = document.elementFromPoint(event.clientX, event.clientY);
  handle.style.removeProperty('pointer-events');
  for (const type of types) target?.dispatchEvent(new MouseEvent(type, event));
}

/**
 * The ref of a handle that comes up when its element is selected. Where it does so under the pointer, the second half of
 * a double click goes through it, to the element that is meant. A press that becomes a drag is the handle's at once.
 */
export function yieldToDoubleClick(handle: HTMLElement | null) {
  if (!handle?.contains(document.elementFromPoint(lastPress.x, lastPress.y))) return undefined;
  let isNew = true;
  let isYielding = false;

  const passOn = (types: string[]) => (event: MouseEvent) => {
    if (!isYielding) return;
    event.stopPropagation();
    if (isOnLastPress(event)) repeatBelow(handle, event, types);
  };
  handle.addEventListener('pointerdown', () => {
    isYielding = isNew;
  });
  handle.addEventListener('click', passOn(['mousedown', 'mouseup', 'click']));
  handle.addEventListener('dblclick', passOn(['dblclick']));
  const timer = setTimeout(() => {
    isNew = false;
  }, DOUBLE_CLICK_MS);
  return () => clearTimeout(timer);
}
