import { describe, expect, it } from 'vitest';
import { buildElement, inList } from '../testing/elementBuilder.ts';
import { getListPlacement } from './listPlacement.ts';
import { calculateSingleScore, getNewScores } from './scoreCalculator.ts';

describe('getNewScores', () => {
  it.each([
    ['an empty list, whatever the index', [], 5, 3, [0, 65536, 131072]],
    ['the end', [0, 65536], 2, 2, [131072, 196608]],
    ['an index past the end', [10], 9, 1, [65546]],
    ['the start', [0, 65536], 0, 2, [-131072, -65536]],
    ['an index below 0', [10], -3, 1, [-65526]],
    ['a gap', [0, 65536], 1, 3, [16384, 32768, 49152]],
    ['a gap smaller than 1', [0, 1], 1, 3, [0.25, 0.5, 0.75]],
    ['a neighbour that holds null', [null, 10], 1, 1, [-65526]],
    ['equal neighbours', [5, 5], 1, 1, null],
    ['neighbours one floating-point step apart', [1, 1 + Number.EPSILON], 1, 1, null],
    ['a gap with room for the first element only', [1, 1 + 2 * Number.EPSILON], 1, 2, null],
  ])('places at %s', (_name, scores, index, count, expected) => {
    expect(getNewScores(scores, index, count)).toEqual(expected);
  });
});

it.each([
  [10, 20, 15],
  [10, undefined, 65546],
  [null, 10, -65526],
  [undefined, undefined, 0],
])('scores one element between %s and %s as %s', (previous, next, expected) => {
  expect(calculateSingleScore(previous, next)).toBe(expected);
});

describe('getListPlacement', () => {
  const child = (id: string, score: number) => buildElement({ id, location: inList('list', score) });

  it('appends when no index is asked for', () => {
    expect(getListPlacement([child('b', 7), child('a', 3)], undefined, 1)).toEqual({
      scores: [65543],
      resetScores: [],
    });
  });

  it('orders equal scores alike in whatever order they arrived', () => {
    const children = [child('b', 5), child('a', 5)];
    const placement = getListPlacement(children, 1, 1);
    expect(placement.resetScores.map(({ id }) => id)).toEqual(['a', 'b']);
    expect(getListPlacement(children.toReversed(), 1, 1)).toEqual(placement);
  });

  it.each([1, 2, 3, 7])('keeps the order through 70 insertions of %i at one place', (count) => {
    const scoreById = new Map([
      ['first', 65536],
      ['last', 131072],
    ]);
    const order = ['first', 'last'];
    let resets = 0;

    for (let round = 0; round < 70; round++) {
      const { scores, resetScores } = getListPlacement(
        [...scoreById].map(([id, score]) => child(id, score)),
        1,
        count,
      );
      if (resetScores.length > 0) resets++;
      const placed = scores.map((score, index) => ({ id: `${round}.${index}`, score }));
      for (const { id, score } of [...resetScores, ...placed]) scoreById.set(id, score);
      order.splice(1, 0, ...placed.map(({ id }) => id));

      expect(new Set(scoreById.values()).size).toBe(2 + (round + 1) * count);
      expect([...scoreById].sort((a, b) => a[1] - b[1]).map(([id]) => id)).toEqual(order);
    }
    expect(resets).toBe(1);
  });
});
