import { expect, it, vi } from 'vitest';
import { localStoragePersistedSendBuffer } from './localStorageSendBuffer.ts';

it('asks before the page closes on edits for which the storage has no room', () => {
  const buffer = localStoragePersistedSendBuffer();
  const closesUnasked = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  expect(closesUnasked()).toBe(true);

  buffer.addActionToBuffer({ type: 'EDIT', user: { _id: 'ann' } });
  expect(closesUnasked()).toBe(false);
  setItem.mockRestore();
  expect(closesUnasked()).toBe(true);
});
