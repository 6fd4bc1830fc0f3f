import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getActionSize } from '#common/actions/splitAction.ts';
import { type SendBuffer, socketSendBuffer } from './socketSendBuffer.ts';
import { createMemoryStorage } from './testing/socketHarness.ts';

const add = (buffer: SendBuffer, type: string, userId = 'ann') =>
  buffer.addActionToBuffer({ type, user: { _id: userId } });
const waiting = (buffer: SendBuffer, userId = 'ann') => [...buffer.getWaiting(userId)].map(({ type }) => type);

function restored(storage: ReturnType<typeof createMemoryStorage>, userId = 'ann') {
  const buffer = socketSendBuffer(storage);
  buffer.restore(userId);
  return buffer;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('outlasts one crash after another, in order, however busy the user is', () => {
  const storage = createMemoryStorage();
  const buffer = socketSendBuffer(storage);
  const types = Array.from({ length: 12 }, (_, index) => `EDIT_${index}`);
  for (const type of types) {
    add(buffer, type);
    vi.advanceTimersByTime(100);
  }

  expect(waiting(restored(storage))).toEqual(types);
  expect(waiting(restored(storage))).toEqual(types);
});

it('shares the stored copy between tabs, each adding and removing only its own entries', () => {
  const storage = createMemoryStorage();
  const [first, second] = [socketSendBuffer(storage), socketSendBuffer(storage)];
  add(first, 'SETTLED');
  add(first, 'A');
  first.save();
  add(second, 'B');
  second.save();
  first.removeActionFromBuffer([...first.getWaiting('ann')][0] as never);
  add(first, 'C');
  first.save();
  second.save();

  second.restore('ann');
  expect(waiting(second)).toEqual(['A', 'B', 'C']);
});

it('keeps its entries while the storage fails, and stores them once it works again', () => {
  const storage = createMemoryStorage();
  const buffer = socketSendBuffer(storage);
  const fail = () => {
    throw new Error('Out of order');
  };
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(storage, 'read').mockImplementationOnce(fail);
  vi.spyOn(storage, 'write').mockImplementationOnce(fail);

  add(buffer, 'A');
  buffer.save();
  add(buffer, 'B');
  buffer.save();

  expect(waiting(restored(storage))).toEqual(['A', 'B']);
});

it('cuts what the service would refuse as too large, alike in every tab, and also what waits from before', () => {
  const storage = createMemoryStorage();
  const moves = Array.from({ length: 900 }, (_, id) => ({ id }));
  const action = { type: 'ELEMENT_MOVE_MULTI', moves, user: { _id: 'ann' }, emissionId: 'old' };
  const creations = Array.from({ length: 900 }, (_, id) => ({ type: 'ELEMENT_CREATE', id }));
  const batch = { type: 'BATCH_ACTION_TYPE', payload: creations, user: { _id: 'ann' }, emissionId: 'batch' };
  storage.write({
    1: { id: 1, eventName: 'action', action },
    2: { id: 2, eventName: 'action', action: batch },
  } as never);

  const read = () => [...restored(storage).getWaiting('ann')] as unknown as (typeof action & typeof batch)[];
  expect(read()).toEqual(read());
  expect(read().flatMap((part) => part.moves ?? part.payload)).toEqual([...moves, ...creations]);
  expect(read().map(({ emissionId, ...part }) => [emissionId, getActionSize(part)])).toEqual([
    ['old.0', 500],
    ['old.1', 400],
    ['batch.0', 500],
    ['batch.1', 400],
  ]);
});
