import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useContextMenuGestureRecognizer } from './useContextMenuGestureRecognizer.ts';

type Finger = [identifier: number, clientX: number];
type Step = [type: string, timeStamp: number, ...fingers: Finger[]];

/** Plays the gesture, and answers where the menu was asked for. */
function play(steps: Step[]) {
  const target = document.createElement('div');
  const ref = { current: target };
  const menus: number[] = [];
  target.addEventListener('contextmenu', ({ clientX }) => menus.push(clientX));
  renderHook(() => useContextMenuGestureRecognizer(ref));

  for (const [type, timeStamp, ...fingers] of steps) {
    const touches = fingers.map(([identifier, clientX]) => ({ identifier, clientX, clientY: 0, target }));
    const event = Object.assign(new Event(type), { touches, changedTouches: touches });
    target.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }));
  }
  return menus;
}

const A: Finger = [0, 100];
const B: Finger = [1, 200];
const DOWN: Step = ['touchstart', 0, A, B];

it.each<[string, number[], ...Step[]]>([
  ['just within the limits', [160], DOWN, ['touchend', 300, A, [1, 220]]],
  ['lifted one after the other', [150], DOWN, ['touchend', 100, A], ['touchend', 400, B]],
  ['held too long', [], DOWN, ['touchend', 301, A, B]],
  ['moved too far', [], DOWN, ['touchend', 100, A, [1, 221]]],
  ['joined by a third finger', [], DOWN, ['touchstart', 10, A, B, [2, 300]], ['touchend', 100, A, B]],
  ['taken over by the browser', [], DOWN, ['touchcancel', 10], ['touchend', 100, A, B]],
  ['after one that failed', [150], DOWN, ['touchend', 900, A, B], DOWN, ['touchend', 100, A, B]],
])('a tap of two fingers, %s, asks for menus at %j', (_name, expected, ...steps) => {
  expect(play(steps)).toEqual(expected);
});
