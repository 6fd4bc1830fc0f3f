import { afterEach, beforeEach, expect, it, vi } from 'vitest';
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
