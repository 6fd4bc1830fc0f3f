import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { BATCH_ACTION_TYPE, createBatchAction } from '#common/actions/batchActions.ts';
import { bulkingMiddleware, enableReducerBatching } from './batching.ts';

const [a, b, c] = [{ type: 'A' }, { type: 'B' }, { type: 'C' }];

describe('a batching reducer', () => {
  const record = enableReducerBatching((seen: AppAction[] = [], action: AppAction) => [...seen, action]);
  const nested = [a, createBatchAction({ actions: [b] }), c];

  it('applies nested batches in order', () => {
    expect(record([], createBatchAction({ actions: nested })).map(({ type }) => type)).toEqual(['A', 'B', 'C']);
  });

  it.each(['remote', 'mainProcess', 'clientProcess'] as const)('hands %s down to every member', (flag) => {
    const seen = record([], createBatchAction({ actions: nested, [flag]: true }));
    expect(seen.map((action) => action[flag])).toEqual([true, true, true]);
  });
});

describe('bulking', () => {
  afterEach(() => vi.useRealTimers());

  it('passes a run of bulkable actions on as one batch, after the others', () => {
    vi.useFakeTimers();
    const passed: Action[] = [];
    const dispatch = bulkingMiddleware({ bulkActionTypes: ['A', 'B'] })()((action) => passed.push(action));

    for (const action of [a, b, a, c]) dispatch(action);
    expect(passed).toEqual([c]);

    vi.runAllTimers();
    dispatch(b);
    vi.runAllTimers();
    expect(passed).toEqual([
      c,
      { type: BATCH_ACTION_TYPE, payload: [a, b, a] },
      { type: BATCH_ACTION_TYPE, payload: [b] },
    ]);
  });
});
