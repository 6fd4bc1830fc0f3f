import { getPageWindow } from '#client/platform/environment.ts';

type TextStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'key' | 'length'>;

const PROBE_KEY = 'local_storage';

const localStorageMockFallback: TextStorage = {
  getItem: () => null,
  setItem: () => {},
  removeItem: () => {},
  key: () => null,
  length: 0,
};

export function localStorageFeatureTest(): boolean {
  if (!getPageWindow()) return false;
  try {
    window.localStorage.setItem(PROBE_KEY, PROBE_KEY);
    window.localStorage.removeItem(PROBE_KEY);
    return true;
  } catch (error) {
    // A full storage is not switched off: it still holds the token and the unsent edits.
    return error instanceof DOMException && error.name === 'QuotaExceededError' && window.localStorage.length > 0;
  }
}

/** The page's local storage, or a stand-in that keeps nothing. `setItem` still throws when the storage fills up. */
export const localStorageService: TextStorage = localStorageFeatureTest()
  ? window.localStorage
  : localStorageMockFallback;

/** For values that the application can do without: a refused write is logged instead of thrown. */
export function trySetLocalStorageItem(key: string, text: string) {
  try {
    localStorageService.setItem(key, text);
  } catch (error) {
    console.error(`Unable to store "${key}"`, error);
  }
}

/** Tells of what other tabs store under the key, and answers the function that ends that. */
export function watchLocalStorageItem(key: string, onChange: (text: string) => void) {
  function handleStorage(event: StorageEvent) {
    // The text is read as it is by now: tabs that took over each other's past changes would never come to rest.
    const text = localStorageService.getItem(key);
    if (event.key === key && text !== null) onChange(text);
  }
  window.addEventListener('storage', handleStorage);
  return () => window.removeEventListener('storage', handleStorage);
}
