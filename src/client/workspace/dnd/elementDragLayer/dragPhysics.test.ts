import { expect, it } from 'vitest';
import { DragInterpolationStyle } from '#client/element/dnd/dndConstants.ts';
import {
  type DragStep,
  getHasOutstandingChanges,
  getInterpolatedState,
  getMaximumRotation,
  STANDARD_FRAME_TIME_MS,
} from './dragPhysics.ts';

const { NONE, TWO_D, THREE_D } = DragInterpolationStyle;
const ORIGIN = { x: 0, y: 0 };

const step = (fields: Partial<DragStep>) =>
  getInterpolatedState({
    style: THREE_D,
    target: ORIGIN,
    movement: ORIGIN,
    size: 80,
    isTouch: false,
    dt: STANDARD_FRAME_TIME_MS,
    ...fields,
  });

it.each([
  [NONE, 1, 100],
  [TWO_D, 1, 60],
  [THREE_D, 1, 50],
  [TWO_D, 2, 100],
])('in style %i, %i frame times cover %i of 100 px', (style, frames, covered) => {
  const next = step({ style, previous: step({}), target: { x: 100, y: 0 }, dt: frames * STANDARD_FRAME_TIME_MS });
  expect(next.groupPosition.x).toBeCloseTo(covered);
});

it.each([
  [{ x: 20, y: 0 }, 0, 5],
  [{ x: 0, y: 40 }, -5, 0],
])('tilts towards %j, no further than the limit allows', (target, x, y) => {
  expect(step({ previous: step({}), target }).elementRotation).toEqual({ x: expect.closeTo(x), y: expect.closeTo(y) });
});

it.each([
  [80, 25],
  [400, 15.96],
  [1200, 0],
])('lets an element of %i px tilt by %d degrees', (size, degrees) => {
  expect(getMaximumRotation(size)).toBeCloseTo(degrees);
});

it('starts upright wherever it is picked up, and comes to rest at the pointer', () => {
  let state = step({ target: { x: 900, y: 500 } });
  expect(getHasOutstandingChanges(state)).toBe(false);

  for (let frame = 0; frame < 30; frame++)
    state = step({ previous: state, target: ORIGIN, movement: { x: 900, y: 0 } });
  expect(getHasOutstandingChanges(state)).toBe(false);
  expect(state).toMatchObject({ groupPosition: { x: expect.closeTo(0) }, shadowIntensity: 1 });
});
