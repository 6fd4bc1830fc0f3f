import { createRecordKeeper } from '#client/offline/unsaved/recordKeeper.ts';
import { socketSendBuffer, toEntryRecords } from '#client/utils/socket/socketSendBuffer.ts';
import type { Host } from '../host/hostTypes.ts';

const SETTINGS_KEY = 'sendBuffer';

/** The unanswered edits, in the settings file. A start leaves them there: only an answer takes one out. */
export function electronPersistedSendBuffer({ settings, onQuit }: Pick<Host, 'settings' | 'onQuit'>) {
  const read = () => toEntryRecords(settings.get(SETTINGS_KEY));
  const buffer = socketSendBuffer(
    createRecordKeeper({
      read,
      write(changes) {
        const entries = [...new Map([...read(), ...changes])].filter(([, entry]) => entry);
        if (entries.length === 0) settings.delete(SETTINGS_KEY);
        else settings.set(SETTINGS_KEY, Object.fromEntries(entries));
      },
    }),
  );
  onQuit(buffer.save);
  return buffer;
}
