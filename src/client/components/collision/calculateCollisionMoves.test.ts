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
    .map(({ id, distance, saveOriginalLocation }) => {
      const top = (neighbours.find((box) => box.id === id)?.top ?? NaN) + distance;
      return `${id} ${top}${saveOriginalLocation ? '*' : ''}`;
    })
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
  [
    'pushes on from one that reaches less than a unit over the edges above and beside it',
    [10.6, 15.6],
    [box('a', 10), box('beside', 10, { left: 29.5 }), box('b', 16)],
    ['a 16', 'b 22', 'beside 16'],
  ],
  [
    'takes along what lies on a neighbour, layer by layer, but nothing that is locked or beside it',
    [10, 15],
    [
      box('picture', 12, { bottom: 40 }),
      box('label', 25, { left: 10 }),
      box('on the label', 28, { left: 20, right: 40 }),
      box('drawing', 30, { right: 10, isLoose: true }),
      box('level line', 35, { bottom: 35, isLine: true, isLoose: true }),
      box('arrow to elsewhere', 35, { right: 50, isLine: true, isLoose: true }),
      box('locked', 20, { isMovable: false }),
      box('corner', 38, { left: 28 }),
    ],
    ['drawing 35', 'label 30', 'level line 40', 'on the label 33', 'picture 17'],
  ],
  [
    'takes a picture along whose label it runs over first, and puts both back',
    [15, 10],
    [box('picture', 20, { bottom: 40 }), box('label', 17, { bottom: 24 })],
    ['label 12', 'picture 15'],
  ],
  [
    'leaves the picture on which it stands itself, and remembers the place of what else stands on it',
    [10, 15],
    [box('picture', 2, { bottom: 40 }), box('label', 12)],
    ['label 17*'],
  ],
  [
    'brings back into a picture and a drawn room what it has shifted out of them',
    [40, 10],
    [
      box('picture', 2, { bottom: 30 }),
      box('room', 2, { bottom: 32, isLoose: true }),
      box('a', 42, { originalTop: 12 }),
    ],
    ['a 12'],
  ],
  [
    'pulls nothing into a drawn room that has stood below it',
    [29, 10],
    [box('room', 2, { bottom: 30, isLoose: true }), box('a', 31)],
    [],
  ],
  ['pushes one that stands a little under its edge', [10.1, 15.1], [box('a', 10), box('b', 15)], ['a 16', 'b 21']],
  ['leaves the one above it that touches it', [10, 15], [box('a', -34.9), box('b', 12)], ['b 17']],
  ['pulls neighbours up again', [15, 10], [box('a', 17), box('b', 23)], ['a 12', 'b 18']],
  [
    'keeps the order of a low one and the next when it pulls both',
    [13.7, 9.1],
    [box('a', 13, { bottom: 16.8 }), box('b', 17)],
    ['a 11', 'b 16'],
  ],
  [
    'pulls a wide one over no other that it touches as well',
    [10.6, 5.6],
    [box('beside', -30, { left: 30, bottom: 10.6 }), box('wide', 10, { right: 60 })],
    [],
  ],
  ['pushes nothing down when it gets shorter', [14.1, 11.9], [box('a', 14, { bottom: 19.6 }), box('b', 19)], ['a 13']],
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
  ['leaves what lay on its lower edge when it shrinks', [15, 10], [box('a', 12), box('b', 3, { left: 29 })], []],
])('%s', (_case, bottoms, neighbours, expected) => {
  expect(shiftsOf(bottoms, neighbours)).toEqual(expected);
});

it.each([
  ['lower', 14],
  ['as high', 20],
])('moves down what stands beside an icon that turns into a card which is %s', (_case, bottom) => {
  const before = box('own', 6, { bottom: 20, right: 10 });
  const change = { id: 'own', before, after: box('own', 6, { bottom }) };
  const neighbours = [
    box('beside', 6, { left: 12 }),
    box('next', 14, { left: 32 }),
    box('below', 25),
    box('far', 6, { left: 45 }),
  ];
  const moves = calculateCollisionMoves(change, { neighbours, gridSize: 10, minTop: 0 });
  const getTop = (id: string, top: number) => top + (moves.find((move) => move.id === id)?.distance ?? 0);
  expect(getTop('beside', 6)).toBe(bottom + 1);
  expect(getTop('next', 14)).toBeGreaterThanOrEqual(getTop('beside', 6) + 5);
  expect(getTop('far', 6)).toBe(6);
});

it('comes to an end in a heap where all push each other', () => {
  const own = (bottom: number) => box('own', 5, { left: 12, bottom });
  const neighbours = [
    box('a', 8, { bottom: 17.1 }),
    box('b', 11, { bottom: 29.1 }),
    box('c', 17, { bottom: 29.7 }),
    box('d', 10, { bottom: 13.7 }),
  ];
  const change = { id: 'own', before: own(14.1), after: own(15.9) };
  const moves = calculateCollisionMoves(change, { neighbours, gridSize: 10, minTop: 0 });
  expect(moves.map(({ distance }) => distance)).toEqual([2, 2, 2, 2]);
});

it('moves each brick of a wall once, however many ways lead to it', () => {
  const wall = range(40).flatMap((row) =>
    range(row + 1).map((column) => box(`${row}/${column}`, 11 + row * 6, { left: column * 32 - row * 16 })),
  );
  expect(shiftsOf([10, 13], wall)).toEqual(wall.map(({ id, top }) => `${id} ${top + 3}`).sort());
});
