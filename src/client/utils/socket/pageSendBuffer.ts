import type { RecordKeeper } from '../../offline/unsaved/recordKeeper.ts';
import { unsavedRecords } from '../../offline/unsaved/unsavedRecords.ts';
import { getPageWindow } from '../../platform/environment.ts';
import { localStorageService } from '../services/localStorage/localStorage.ts';
import { type SendBuffer, socketSendBuffer, toEntryRecords } from './socketSendBuffer.ts';

/** Where earlier builds kept the entries of all tabs. One of their pages may still be open, and write it again. */
const OLD_KEY = 'sendBuffer';

function readOldEntries(text: string) {
  try {
    return toEntryRecords(JSON.parse(text));
  } catch {
    return [];
  }
}

async function takeOverOldEntries(records: RecordKeeper) {
  const text = localStorageService.getItem(OLD_KEY);
  if (!text) return;
  for (const [key, entry] of readOldEntries(text)) records.put(key, entry);
  await records.save();
  if (!records.isFailing() && localStorageService.getItem(OLD_KEY) === text) localStorageService.removeItem(OLD_KEY);
}

/** The send buffer of a web page. */
export function pageSendBuffer(records = unsavedRecords): SendBuffer {
  const buffer = socketSendBuffer({
    ...records,
    async list(prefix) {
      await takeOverOldEntries(records);
      return records.list(prefix);
    },
  });
  getPageWindow()?.addEventListener('beforeunload', (event) => {
    if (buffer.isAtRisk()) event.preventDefault();
  });
  return buffer;
}
