import { expect, it, vi } from 'vitest';

it('gives no step the id of one from before a reload', async () => {
  const ids: number[] = [];
  for (const time of [1000, 2000]) {
    vi.useFakeTimers({ now: time });
    vi.resetModules();
    const { getNewTransactionId } = await import('./undoRedoTransactionManager.ts');
    ids.push(getNewTransactionId(), getNewTransactionId());
  }
  vi.useRealTimers();
  expect(new Set(ids).size).toBe(ids.length);
});
