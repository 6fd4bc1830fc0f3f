import { getPageWindow } from '../../platform/environment.ts';
import { localStorageService } from '../services/localStorage/localStorage.ts';
import { type SendBuffer, type SendBufferStorage, socketSendBuffer } from './socketSendBuffer.ts';

const SEND_BUFFER_LOCAL_STORAGE_KEY = 'sendBuffer';

const storage: SendBufferStorage = {
  read: () => JSON.parse(localStorageService.getItem(SEND_BUFFER_LOCAL_STORAGE_KEY) ?? '{}'),
  write(entries) {
    if (Object.keys(entries).length === 0) localStorageService.removeItem(SEND_BUFFER_LOCAL_STORAGE_KEY);
    else localStorageService.setItem(SEND_BUFFER_LOCAL_STORAGE_KEY, JSON.stringify(entries));
  },
};

export function localStoragePersistedSendBuffer(): SendBuffer {
  const buffer = socketSendBuffer(storage);
  const page = getPageWindow();
  // The editors hand over their last text at "beforeunload", so the buffer is saved once more after that.
  page?.addEventListener('pagehide', buffer.save);
  page?.addEventListener('beforeunload', (event) => {
    buffer.save();
    if (buffer.isAtRisk()) event.preventDefault();
  });
  return buffer;
}
