import { range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { calculateCollisionMoves, type Neighbour } from './calculateCollisionMoves.ts';

const box = (id: string, top: number, { left = 0, ...more }: Partial<Neighbour> = {}): Neighbour => ({
  id,
  left,
  top,
  right: left + 30,
  bottom: top + 5,
  isMovable: true,
  ...more,
});

/** The bottom edge of an element moves. Answers the new tops; a star marks a place that is to be remembered. */
function shiftsOf([from, to]: number[], neighbours: Neighbour[]) {
  const change = { id: 'own', before: box('own', -30, { bottom: from }), after: box('own', -30, { bottom: to }) };
  return calculateCollisionMoves(change, { neighbours, gridSize: 10, minTop: -30 })
    .map(({ id, top, saveOriginalLocation }) => `${id} ${top}${saveOriginalLocation ? '*' : ''}`)
    .sort();
}

it.each([
  [
    'keeps the gap to a near neighbour, and its gap to the next',
    [10, 15],
    [box('a', 12), box('b', 18)],
    ['a 17', 'b 23'],
  ],
  ['keeps the order of two that it passes at once', [10, 30], [box('a', 13), box('b', 21)], ['a 33', 'b 41']],
  ['pushes one that only touched it', [10, 15], [box('a', 10)], ['a 15']],
  ['remembers the place of one that was further off', [10, 20], [box('a', 18)], ['a 23*']],
  ['only remembers one that has come within reach', [10, 15], [box('a', 18)], ['a 18*']],
  [
    'leaves what is beside it, on it or locked',
    [10, 15],
    [box('a', 12, { left: 30 }), box('b', 8), box('c', 14, { isMovable: false })],
    [],
  ],
  ['moves nothing under a pile', [10, 12], [box('a', 11), box('b', 15, { left: 29 }), box('c', 17)], ['a 13', 'b 15*']],
  ['pulls neighbours up again', [15, 10], [box('a', 17), box('b', 23)], ['a 12', 'b 18']],
  [
    'pulls no further than the original place, even when that is 0',
    [5, -10],
    [box('a', 8, { originalTop: 0 })],
    ['a 0'],
  ],
  [
    'pulls no further than a unit below another element',
    [20, 10],
    [box('a', 22, { left: 20 }), box('b', 12, { left: 40 })],
    ['a 18'],
  ],
  ['does not pull what was out of reach', [15, 10], [box('a', 19)], []],
])('%s', (_case, bottoms, neighbours, expected) => {
  expect(shiftsOf(bottoms, neighbours)).toEqual(expected);
});

it.each([
  ['lower', 14],
  ['as high', 20],
])('moves down what stands beside an icon that turns into a card which is %s', (_case, bottom) => {
  const before = box('own', 6, { bottom: 20, right: 10 });
  const change = { id: 'own', before, after: box('own', 6, { bottom }) };
  const neighbours = [box('beside', 6, { left: 12 }), box('below', 25), box('far', 6, { left: 40 })];
  const moves = calculateCollisionMoves(change, { neighbours, gridSize: 10, minTop: 0 });
  expect(moves.find(({ id }) => id === 'beside')?.top).toBe(bottom + 1);
  expect(moves.find(({ id }) => id === 'far')).toBeUndefined();
});

it('moves each brick of a wall once, however many ways lead to it', () => {
  const wall = range(40).flatMap((row) =>
    range(row + 1).map((column) => box(`${row}/${column}`, 11 + row * 6, { left: column * 32 - row * 16 })),
  );
  expect(shiftsOf([10, 13], wall)).toEqual(wall.map(({ id, top }) => `${id} ${top + 3}`).sort());
});
