import { List } from 'immutable';
import { expect, expectTypeOf, it, vi } from 'vitest';
import { memoizeResultShallow } from './memoize.ts';
import { createCustomEqualShallowSelector, createDeepSelector, createShallowSelector } from './selectorFactories.ts';

type State = { a: number; b: number };
const getA = (state: State) => state.a;
const getB = (state: State) => state.b;

it('computes again only when an input changed', () => {
  const add = vi.fn((a: number, extra: number) => a + extra);
  const select = createShallowSelector(getA, (_state: State, props: { extra: number }) => props.extra, add);
  expectTypeOf(select).parameter(1).toEqualTypeOf<{ extra: number }>();
  expect([1, 1, 2].map((extra, b) => select({ a: 1, b }, { extra }))).toEqual([2, 2, 3]);
  expect(add).toHaveBeenCalledTimes(2);
});

it.each<[string, boolean, boolean, (run: number) => unknown]>([
  ['equal flat objects', true, true, () => ({ x: 1 })],
  ['equal nested objects', false, true, () => ({ x: [List([1])] })],
  ['equal persistent lists', true, true, () => List([List([1])])],
  ['different persistent lists', false, false, (run) => List([run])],
  ['different native sets', false, false, (run) => new Set([run])],
  ['objects with other keys', false, false, (run) => ({ [run]: undefined })],
])('given %s, keeps the last result: shallow %s, deep %s', (_name, shallow, deep, build) => {
  const keeps = [createShallowSelector, createDeepSelector].map((create) => {
    const select = create(getA, build);
    return select({ a: 1, b: 0 }) === select({ a: 2, b: 0 });
  });
  expect(keeps).toEqual([shallow, deep]);
});

it('hands a custom test the whole lists of input results', () => {
  const create = createCustomEqualShallowSelector((previous, next) => previous[1] === next[1]);
  const select = create(getA, getB, (a) => a);
  expect([select({ a: 1, b: 0 }), select({ a: 2, b: 0 }), select({ a: 3, b: 1 })]).toEqual([1, 1, 3]);
});

it('does not answer with an older result after a failure', () => {
  const select = createShallowSelector(getA, (a) => 'x'.repeat(a));
  select({ a: 1, b: 0 });
  expect(() => select({ a: -1, b: 0 })).toThrow();
  expect(() => select({ a: -1, b: 0 })).toThrow();
});

it("keeps a plain function's result while it stays equal", () => {
  const wrap = memoizeResultShallow((value: number) => [value]);
  expect(wrap(1)).toBe(wrap(1));
  expect(wrap(2)).toEqual([2]);
});
