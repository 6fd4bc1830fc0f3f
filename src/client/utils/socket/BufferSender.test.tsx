import { setImmediate } from 'node:timers/promises';
import { noop, range } from 'es-toolkit';
import { afterEach, expect, it, vi } from 'vitest';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { DAY, HOUR } from '#common/utils/timeUtil.ts';
import { BufferSender, readAnswer } from './BufferSender.ts';
import type { Emission } from './socketSendBuffer.ts';

const move = (count: number) =>
  ({ type: 'ELEMENT_MOVE_MULTI', emissionId: 'e', moves: range(count).map((id) => ({ id })) }) as unknown as Emission;

afterEach(() => void vi.useRealTimers());

const refusedDiff = { status: 409, error: true, name: 'ElementDiffUpdateError' };

it.each<[string, SocketAcknowledgement, Parameters<typeof readAnswer>[1]]>([
  ['stored', { status: 200 }, { mayRepeat: true }],
  ['as a whole', refusedDiff, { hasWhole: true, mayRepeat: true }],
  ['newer there', { ...refusedDiff, code: 'IGNORE_CHANGE' }, { mayRepeat: true }],
  ['refused', refusedDiff, { mayRepeat: true }],
  ['refused', { status: 403 }, { mayRepeat: true }],
  ['once more', {}, { mayRepeat: true }],
  ['unanswered', {}, {}],
  ['once more', { status: 503 }, { mayRepeat: true }],
  ['refused', { status: 503 }, {}],
  ['once more', { status: 507 }, { mayRepeat: true }],
  ['disk full', { status: 507 }, {}],
  ['clocks apart', { status: 507, time: Date.now() + 2 * DAY }, {}],
  ['clocks agree again', { status: 507, time: Date.now() + HOUR }, {}],
])('reads "%s" from %o, given %o', (meaning, answer, circumstances) => {
  expect(readAnswer(answer, circumstances)).toBe(meaning);
});

it.each([
  ['a small edit at once', 1, 1],
  ['a large one after what the page has to draw, or when the page goes', 300, 0],
])('sends %s', async (_, count, expected) => {
  const emit = vi.fn();
  const buffer = { getNextAction: () => move(count), getWaiting: () => [move(count)] };
  const options = { client: { emit }, buffer, refusedIds: new Set() };
  const sender = new BufferSender({ ...options, dispatch: noop, onAsked: noop } as never);

  vi.useFakeTimers({ toFake: ['setTimeout'] });
  void sender.sendWaiting();
  expect(emit).toHaveBeenCalledTimes(expected);
  window.dispatchEvent(new Event('pagehide'));
  await setImmediate();
  expect(emit).toHaveBeenCalledTimes(1);
  sender.stop();
});
