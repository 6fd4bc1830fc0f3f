import { expect, it, vi } from 'vitest';
import { createRecordKeeper } from '../../offline/unsaved/recordKeeper.ts';
import { createMemoryShelf } from '../../offline/unsaved/testing/memoryShelf.ts';
import { pageSendBuffer } from './pageSendBuffer.ts';

const getTypes = (buffer: ReturnType<typeof pageSendBuffer>) => [...buffer.getWaiting('ann')].map(({ type }) => type);

it('asks before the page closes on edits for which the storage has no room', async () => {
  const shelf = createMemoryShelf();
  const buffer = pageSendBuffer(createRecordKeeper(shelf));
  const closesUnasked = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const write = vi.spyOn(shelf, 'write').mockRejectedValue(new DOMException('Full', 'QuotaExceededError') as never);
  expect(closesUnasked()).toBe(true);

  buffer.addActionToBuffer({ type: 'EDIT', user: { _id: 'ann' } });
  await buffer.save();
  expect(closesUnasked()).toBe(false);
  write.mockRestore();
  await buffer.save();
  expect(closesUnasked()).toBe(true);
});

it('takes over what a page of an earlier build has stored, whenever that writes it', async () => {
  const buffer = pageSendBuffer(createRecordKeeper(createMemoryShelf()));
  for (const type of ['FIRST', 'SECOND']) {
    const entry = { id: 1, eventName: 'action', action: { type, emissionId: type, user: { _id: 'ann' } } };
    localStorage.setItem('sendBuffer', JSON.stringify({ 1: entry }));
    await buffer.restore('ann');
  }
  expect([getTypes(buffer), localStorage.getItem('sendBuffer')]).toEqual([['FIRST', 'SECOND'], null]);

  localStorage.setItem('sendBuffer', 'damaged');
  expect(await buffer.restore('ann')).toBe(false);
});
