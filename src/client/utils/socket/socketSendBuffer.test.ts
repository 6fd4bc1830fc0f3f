import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getActionSize } from '#common/actions/splitAction.ts';
import { createMemoryShelf } from '../../offline/unsaved/testing/memoryShelf.ts';
import { type SendBuffer, toEntryRecords } from './socketSendBuffer.ts';
import { createMemoryBuffer } from './testing/socketHarness.ts';

const add = (buffer: SendBuffer, type: string, userId = 'ann') =>
  buffer.addActionToBuffer({ type, user: { _id: userId } });
const waiting = (buffer: SendBuffer, userId = 'ann') => [...buffer.getWaiting(userId)].map(({ type }) => type);

async function restored(shelf: ReturnType<typeof createMemoryShelf>, userId = 'ann') {
  const buffer = createMemoryBuffer(shelf);
  await buffer.restore(userId);
  return buffer;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('outlasts one crash after another, in order, however busy the user is', async () => {
  const shelf = createMemoryShelf();
  const buffer = createMemoryBuffer(shelf);
  const types = Array.from({ length: 12 }, (_, index) => `EDIT_${index}`);
  for (const type of types) {
    add(buffer, type);
    add(buffer, `BOBS_${type}`, 'bob');
    vi.advanceTimersByTime(100);
  }
  vi.advanceTimersByTime(250);

  expect(waiting(await restored(shelf))).toEqual(types);
  expect(waiting(await restored(shelf))).toEqual(types);
});

it('shares the stored copy between tabs that write at the same moment, and each settles its own', async () => {
  const shelf = createMemoryShelf();
  const [first, second] = [createMemoryBuffer(shelf), createMemoryBuffer(shelf)];
  add(first, 'SETTLED');
  await first.save();
  vi.advanceTimersByTime(1);
  add(first, 'A');
  vi.advanceTimersByTime(1);
  add(second, 'B');
  first.removeActionFromBuffer([...first.getWaiting('ann')][0]);
  await Promise.all([first.save(), second.save()]);
  vi.advanceTimersByTime(1);
  add(first, 'C');
  await first.save();

  expect(await second.restore('ann')).toBe(true);
  expect(waiting(second)).toEqual(['A', 'B', 'C']);
});

it('puts what was made before the older edits were read behind them', async () => {
  const shelf = createMemoryShelf();
  const crashed = createMemoryBuffer(shelf);
  add(crashed, 'OLD');
  await crashed.save();
  const buffer = createMemoryBuffer(shelf);
  vi.advanceTimersByTime(1);
  add(buffer, 'NEW');
  await buffer.restore('ann');
  // A clock can be set back.
  vi.setSystemTime(0);
  add(buffer, 'NEWER');

  expect(waiting(buffer)).toEqual(['OLD', 'NEW', 'NEWER']);
});

it('keeps its entries while the storage fails, and stores them once it works again', async () => {
  const shelf = createMemoryShelf();
  const buffer = createMemoryBuffer(shelf);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(shelf, 'write').mockImplementationOnce(() => {
    throw new Error('Out of order');
  });

  add(buffer, 'A');
  await buffer.save();
  expect(buffer.isAtRisk()).toBe(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(buffer.isAtRisk()).toBe(false);

  expect(waiting(await restored(shelf))).toEqual(['A']);
});

it('cuts a long entry, so that a line that keeps breaking can take it part by part', () => {
  const buffer = createMemoryBuffer();
  const text = 'x'.repeat(1000);
  const creations = Array.from({ length: 100 }, (_, id) => ({ type: 'ELEMENT_CREATE', id, content: { text } }));
  const batch = { type: 'BATCH_ACTION_TYPE', payload: creations, user: { _id: 'ann' } };
  buffer.addActionToBuffer(batch as unknown as Parameters<SendBuffer['addActionToBuffer']>[0]);

  const parts = [...buffer.getWaiting('ann')];
  expect(Math.max(...parts.map((part) => JSON.stringify(part).length))).toBeLessThan(33_000);
  expect(parts.length).toBeLessThan(6);
  expect(parts.flatMap(({ payload }) => payload)).toEqual(creations);
});

it('cuts what the service would refuse as too large, alike in every tab, and also what waits from before', async () => {
  const shelf = createMemoryShelf();
  const moves = Array.from({ length: 900 }, (_, id) => ({ id }));
  const action = { type: 'ELEMENT_MOVE_MULTI', moves, user: { _id: 'ann' }, emissionId: 'old' };
  const creations = Array.from({ length: 900 }, (_, id) => ({ type: 'ELEMENT_CREATE', id }));
  const batch = { type: 'BATCH_ACTION_TYPE', payload: creations, user: { _id: 'ann' }, emissionId: 'batch' };
  const old = { 1: { id: 1, eventName: 'action', action }, 2: { id: 2, eventName: 'action', action: batch } };
  shelf.write(new Map(toEntryRecords(old)));

  const read = async () =>
    [...(await restored(shelf)).getWaiting('ann')] as unknown as (typeof action & typeof batch)[];
  const first = await read();
  await vi.advanceTimersByTimeAsync(250);
  expect(await read()).toEqual(first);
  expect(first.flatMap((part) => part.moves ?? part.payload)).toEqual([...moves, ...creations]);
  expect(first.map(({ emissionId, ...part }) => [emissionId, getActionSize(part)])).toEqual([
    ['old.0', 500],
    ['old.1', 400],
    ['batch.0', 500],
    ['batch.1', 400],
  ]);
});
