import { expect, it, vi } from 'vitest';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { createAppStore } from './createAppStore.ts';
import type { AppMiddleware, AppThunk } from './storeTypes.ts';
import { createThunkMiddleware } from './thunkMiddleware.ts';

it('runs a thunk at the head of the chain, and its batch as one action with one notification', () => {
  const seen: string[] = [];
  const watch: AppMiddleware = () => (next) => (action) => {
    seen.push(action.type);
    return next(action);
  };
  const store = createAppStore([createThunkMiddleware(), watch]);
  const listener = vi.fn();
  store.subscribe(listener);

  const batch = createBatchAction({ actions: ['a', 'b'].map((id) => loadTestElements({ id })) });
  const loadAndCount: AppThunk<number> = (dispatch, getState) => {
    dispatch(batch);
    return getElements(getState()).size;
  };

  expect(store.dispatch(loadAndCount)).toBe(2);
  expect(seen).toEqual([batch.type]);
  expect(listener).toHaveBeenCalledOnce();
});
