import { setImmediate } from 'node:timers/promises';
import { noop, range } from 'es-toolkit';
import { afterEach, expect, it, vi } from 'vitest';
import { BufferSender } from './BufferSender.ts';
import type { Emission } from './socketSendBuffer.ts';

const move = (count: number) =>
  ({ type: 'ELEMENT_MOVE_MULTI', emissionId: 'e', moves: range(count).map((id) => ({ id })) }) as unknown as Emission;

afterEach(() => void vi.useRealTimers());

it.each([
  ['a small edit at once', 1, 1],
  ['a large one after what the page has to draw, or when the page goes', 300, 0],
])('sends %s', async (_, count, expected) => {
  const emit = vi.fn();
  const buffer = { getNextAction: () => move(count), getWaiting: () => [move(count)] };
  const options = { client: { emit }, buffer, refusedIds: new Set() };
  const sender = new BufferSender({ ...options, dispatch: noop } as never);

  vi.useFakeTimers({ toFake: ['setTimeout'] });
  void sender.sendWaiting();
  expect(emit).toHaveBeenCalledTimes(expected);
  window.dispatchEvent(new Event('pagehide'));
  await setImmediate();
  expect(emit).toHaveBeenCalledTimes(1);
  sender.stop();
});
