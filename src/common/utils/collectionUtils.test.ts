import { expect, it, vi } from 'vitest';
import {
  createRunningAverage,
  findUnserializablePaths,
  getLastNKeys,
  hasBit,
  objectIntersection,
  predicates,
  removeDuplicateObjects,
} from './collectionUtils.ts';

it.each([
  ['the last keys', getLastNKeys({ a: 1, b: 2, c: 3 }, 2), { b: 2, c: 3 }],
  ["another object's values", objectIntersection({ a: 1, b: 1 }, { a: 0, c: 2 }), { a: 0, b: null }],
  ['distinct objects', removeDuplicateObjects([{ a: 1 }, { a: 2 }, { a: 1 }]), [{ a: 1 }, { a: 2 }]],
  ['a running average', [1, 2, 3, 4].map(createRunningAverage(3).add), [1, 1.5, 2, 3]],
  ['whether all bits are set', [hasBit(1, 3), hasBit(3, 1)], [true, false]],
])('gives %s', (_name, actual, expected) => {
  expect(actual).toEqual(expected);
});

it('stops at the first predicate that fails', () => {
  const later = vi.fn(() => 1);
  expect(predicates([(value: number) => value, later])(0)).toBe(0);
  expect(later).not.toHaveBeenCalled();
});

it('finds functions and cycles in a value', () => {
  const value = { list: [1, () => {}], inner: { self: {} } };
  value.inner.self = value;
  expect(findUnserializablePaths(value)).toEqual(['list[1]', 'inner.self']);
});
