import { expect, it } from 'vitest';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { PoiType } from '../pointsOfInterest.ts';
import { groupClosePointers } from './groupClosePointers.ts';
import { getPointerPositions } from './utils/getPointerPositions.ts';

const layerRect = asRect({ left: 0, top: 0, right: 1000, bottom: 800 });

const group = (...centers: [number, number][]) =>
  groupClosePointers({
    layerRect,
    pointers: centers.map(([x, y], index) => ({
      id: 'abcdef'.charAt(index),
      poiType: PoiType.search,
      data: { count: 1 },
      targetRect: asRect({ left: x - 20, top: y - 20, right: x + 20, bottom: y + 20 }),
    })),
  }).map(({ id, data }) => `${id} ${data.count}`);

it.each<[string, [number, number][], string[]]>([
  [
    'in view, wholly or in part',
    [
      [500, 400],
      [990, 400],
    ],
    [],
  ],
  [
    'close together along an edge',
    [
      [100, -50],
      [120, -50],
      [160, -50],
    ],
    ['c 1', 'a_b 2'],
  ],
  [
    'in a chain',
    [
      [100, -50],
      [125, -50],
      [150, -50],
    ],
    ['a_b_c 3'],
  ],
  [
    'just far enough apart',
    [
      [100, -50],
      [130, -50],
    ],
    ['b 1', 'a 1'],
  ],
  [
    'beyond one corner, however far',
    [
      [5000, -50],
      [1100, -900],
    ],
    ['a_b 2'],
  ],
  ['alone beside a corner', [[990, -50]], ['a 1']],
  [
    'around a corner',
    [
      [990, -50],
      [1050, 10],
    ],
    ['a_b 2'],
  ],
  [
    'beside a corner with something beyond it',
    [
      [990, -50],
      [1050, -50],
    ],
    ['a_b 2'],
  ],
])('groups targets %s', (_name, centers, groups) => {
  expect(group(...centers)).toEqual(groups);
});

it.each([
  ['above', { left: 100, top: -200, right: 140, bottom: -150 }, { top: 18, left: 100 }, -90],
  ['beyond a corner', { left: -300, top: -200, right: -250, bottom: -150 }, { top: 18, left: 18 }, -146],
  ['in view', { left: 400, top: 400, right: 440, bottom: 430 }, { top: 352, left: 400 }, 90],
  ['in view, too near the top', { left: 400, top: 10, right: 440, bottom: 40 }, { top: 58, left: 400 }, -90],
])('stands and points where the target lies: %s', (_name, target, contentPosition, degrees) => {
  const placed = getPointerPositions({
    targetRect: asRect(target),
    pointerRect: { width: 40, height: 30 },
    layerRect,
    margin: 18,
  });
  expect(placed.contentPosition).toEqual(contentPosition);
  expect(Math.round((placed.arrowRotation / Math.PI) * 180)).toBe(degrees);
});
