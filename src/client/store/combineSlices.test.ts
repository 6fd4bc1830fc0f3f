import { expect, it } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { combineSlices } from './combineSlices.ts';

const count = (state = 0, action: Action) => (action.type === 'ADD' ? state + 1 : state);

it('carries a key without a reducer along', () => {
  const reducer = combineSlices({ count });
  const state = reducer(undefined, { type: 'INIT' }).merge({ retired: 'kept' });
  expect(reducer(state as never, { type: 'ADD' }).toJS()).toEqual({ count: 1, retired: 'kept' });
});

it('names the slice and the action when a reducer returns nothing', () => {
  expect(() => combineSlices({ count, broken: () => undefined })(undefined, { type: 'ADD' })).toThrow(/broken.*ADD/);
});
