import { randomString } from '#common/uid/randomString.ts';
import { getPageWindow } from '../../platform/environment.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { deviceShelf, LAST_CHANGES_PREFIX } from './deviceShelf.ts';
import { createRecordKeeper } from './recordKeeper.ts';

/** All that somebody has made on this device and the service does not have yet. Every tab sees the records of all. */
export const unsavedRecords = createRecordKeeper(deviceShelf);

const leavingListeners = new Set<() => void>();

/** Tells when the page is hidden or goes. On a phone that is the last it hears before it ends. */
export function onLeaving(listener: () => void) {
  leavingListeners.add(listener);
  return () => void leavingListeners.delete(listener);
}

function saveAll() {
  for (const listener of leavingListeners) listener();
  void unsavedRecords.save();
}

const page = getPageWindow();
const lastChangesKey = LAST_CHANGES_PREFIX + randomString(8);

page?.document.addEventListener('visibilitychange', () => {
  if (document.visibilityState === 'hidden') saveAll();
});
page?.addEventListener('pagehide', () => {
  saveAll();
  const changes = [...unsavedRecords.getChanges()];
  if (changes.length > 0) trySetLocalStorageItem(lastChangesKey, JSON.stringify(changes));
});
// The browser may bring the page back as it was, and it goes on by itself.
page?.addEventListener('pageshow', () => localStorageService.removeItem(lastChangesKey));
