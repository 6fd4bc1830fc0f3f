import { expect, it, vi } from 'vitest';
import { trackResizeGesture } from './resizeGesture.ts';

const pointer = (type: string, clientX: number, clientY: number, pointerId = 1) =>
  new PointerEvent(type, { clientX, clientY, pointerId });

/** Presses an element of 30 by 10 grid units at half size, a little inside its corner. */
function press() {
  const node = document.createElement('div');
  const rect = new DOMRect(100, 100, 150, 50);
  node.getBoundingClientRect = () => rect;
  const onEnd = vi.fn();
  trackResizeGesture({
    press: pointer('pointerdown', 246, 146),
    node,
    getUnitPx: () => 5,
    onStart() {},
    onChange() {},
    onEnd,
  });
  return { rect, onEnd };
}

const release = pointer('pointerup', 0, 0);

it.each([
  ['a click ends nothing', [pointer('pointermove', 247, 147), release], []],
  ['a drag that is nearly level gives no height', [pointer('pointermove', 296, 154), release], [[{ width: 40 }]]],
  [
    'a height, once taken, can be set finely',
    [pointer('pointermove', 246, 200), pointer('pointermove', 246, 151), release],
    [[{ width: 30, height: 11 }]],
  ],
  [
    'a second finger does not count',
    [pointer('pointermove', 296, 146), pointer('pointermove', 0, 0, 2), pointer('pointerup', 0, 0, 2), release],
    [[{ width: 40 }]],
  ],
  [
    'a cancelled pointer gives no size',
    [pointer('pointermove', 296, 146), pointer('pointercancel', 0, 0), release],
    [[undefined]],
  ],
])('%s', (_case, events, ends) => {
  const { onEnd } = press();
  for (const event of events) window.dispatchEvent(event);
  expect(onEnd.mock.calls).toEqual(ends);
});

it('counts the way that the canvas scrolls under the pointer', () => {
  const { rect, onEnd } = press();
  rect.y -= 100;
  for (const event of [pointer('pointermove', 246, 156), release]) window.dispatchEvent(event);
  expect(onEnd).toHaveBeenCalledWith({ width: 30, height: 32 });
});
