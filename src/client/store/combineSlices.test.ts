import { expect, it } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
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

it('applies each member of a batch once, in slices within slices too', () => {
  const reducer = combineSlices({ count, inner: combineSlices({ count }) });
  const add = { type: 'ADD' };
  const nested = createBatchAction({ actions: [add, createBatchAction({ actions: [add] })] });
  expect(reducer(undefined, nested).toJS()).toEqual({ count: 2, inner: { count: 2 } });
});
