import { Map as ImMap, Record as ImRecord, isImmutable, isCollection as isLibraryCollection, List } from 'immutable';
import { expect, it } from 'vitest';
import { isCollection, isPersistent } from './persistentValues.ts';

it('recognises the same values as the installed library does', () => {
  const values = [ImMap(), List([1]).toSeq(), ImRecord({ a: 1 })(), new Map(), { size: 0 }, [], 'text', null];

  expect(values.map(isPersistent)).toEqual(values.map(isImmutable));
  expect(values.map(isCollection)).toEqual(values.map(isLibraryCollection));
});

it.each(['@@__IMMUTABLE_ITERABLE__@@', '@@__IMMUTABLE_RECORD__@@'])(
  'takes no data with the key %s for such a value',
  (key) => {
    expect(isPersistent({ [key]: true })).toBe(false);
  },
);
