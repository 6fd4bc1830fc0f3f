import { fromJS, Map as ImMap, List, Record } from 'immutable';
import { describe, expect, it } from 'vitest';
import { getMany } from './getMany.ts';
import {
  asObject,
  getKeys,
  isEmpty,
  length,
  objectSize,
  prop,
  propIn,
  safeReduce,
  toArray,
} from './immutableHelper.ts';

const plain = { a: { b: [0, 'x'] }, nothing: null };

describe.each([
  ['plain data', plain],
  ['a persistent map', fromJS(plain)],
  ['a persistent record around plain data', Record(plain)()],
])('reading %s', (_name, value) => {
  it.each([
    [['a', 'b', 0], 0],
    [['a', 'b', 1], 'x'],
    [['nothing'], null],
    [['nothing', 'deeper'], undefined],
    [['missing', 'deeper'], undefined],
  ])('finds under %j the value %j', (path, expected) => {
    expect(propIn(path, value)).toBe(expected);
    expect(propIn(path)(value)).toBe(expected);
  });

  it('gives plain data back', () => expect(asObject(value)).toEqual(plain));
});

it.each([undefined, null, 0, ''])('passes %j through instead of waiting for another argument', (value) => {
  expect(prop('a', value)).toBe(value);
  expect(propIn(['a'], value)).toBe(value);
});

it.each([
  [null, [0, 0, true, [], null]],
  [{}, [0, 0, true, [], []]],
  [{ a: 1 }, [0, 1, false, ['a'], []]],
  [['x'], [1, 1, false, [0], ['x']]],
  [List(), [0, 0, true, [], []]],
  [ImMap({ a: 1 }), [1, 1, false, ['a'], [1]]],
])('measures and lists %j', (value, expected) => {
  expect([length(value), objectSize(value), isEmpty(value), getKeys(value), toArray(value)]).toEqual(expected);
});

it('picks entries in the order asked, keeping missing keys and dropping null values', () => {
  const keys = [...'zyxwvutsrqa'];
  const picked = getMany([...keys, 'gone'], ImMap<string, number | null>({ a: 1, gone: null, other: 2 }));
  expect(getKeys(picked)).toEqual(keys);
  expect(picked.get('a')).toBe(1);
});

it.each([[{ 0: 'a', 1: 'b' }], [['a', 'b']], [List(['a', 'b'])]])('folds %j with its keys', (collection) => {
  expect(safeReduce<string, string>((text, value, key) => text + key + value, '', collection)).toBe('0a1b');
});
