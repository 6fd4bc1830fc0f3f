import { noop } from 'es-toolkit';
import { withSessionStorage } from '../../device/deviceSessionService.ts';
import { getPageWindow } from '../../platform/environment.ts';

const ASKED_KEY = 'hasAskedForStorage';

/**
 * Asks the browser not to clear away what lies on this device, as it else may when the disk runs full. Some browsers pass
 * the question on to their user, so it comes only once in a session. Call this when something has to wait here.
 */
export function askForLastingStorage() {
  // A page that comes over plain HTTP has no such storage, and neither has the shell.
  const storage: StorageManager | undefined = getPageWindow()?.navigator.storage;
  if (!storage || withSessionStorage((session) => session.getItem(ASKED_KEY))) return;
  withSessionStorage((session) => session.setItem(ASKED_KEY, 'true'));
  storage.persist().catch(noop);
}
