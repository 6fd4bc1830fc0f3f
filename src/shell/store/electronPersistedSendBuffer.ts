import { socketSendBuffer } from '#client/utils/socket/socketSendBuffer.ts';
import type { Host } from '../host/hostTypes.ts';

const SETTINGS_KEY = 'sendBuffer';

/** The unanswered edits, in the settings file. A start leaves them there: only an answer takes one out. */
export function electronPersistedSendBuffer({ settings, onQuit }: Pick<Host, 'settings' | 'onQuit'>) {
  const buffer = socketSendBuffer({
    read: () => settings.get(SETTINGS_KEY),
    write(entries) {
      if (Object.keys(entries).length === 0) settings.delete(SETTINGS_KEY);
      else settings.set(SETTINGS_KEY, entries);
    },
  });
  onQuit(buffer.save);
  return buffer;
}
