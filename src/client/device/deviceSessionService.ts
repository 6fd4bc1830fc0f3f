import { getDesktopIntegration, getPageWindow, hostGlobals } from '../platform/environment.ts';
import { createSessionId } from './deviceSessionIdCreator.ts';

// Keeps the id of this window's session in the browser's session storage.

export const SESSION_ID_LOCAL_STORAGE_KEY = 'qsid';

let cachedSessionId: string | undefined;

/** With site data blocked, even reading `sessionStorage` throws; the cache then has to do. */
export function withSessionStorage<T>(operation: (storage: Storage) => T): T | undefined {
  try {
    const storage = getPageWindow()?.sessionStorage;
    return storage && operation(storage);
  } catch {
    return undefined;
  }
}

export function storeSessionId(id: string): string {
  withSessionStorage((storage) => storage.setItem(SESSION_ID_LOCAL_STORAGE_KEY, id));
  cachedSessionId = id;
  return id;
}

export function retrieveSessionId(): string | undefined {
  const knownId = cachedSessionId || hostGlobals.qvSession?.sessionId;
  if (knownId) return knownId;

  const bridge = getDesktopIntegration();
  if (bridge) return bridge.requestSessionIdSync();
  return withSessionStorage((storage) => storage.getItem(SESSION_ID_LOCAL_STORAGE_KEY)) ?? undefined;
}

/** Names one browser tab, reloads included, or one run of the shell together with its window. */
export function getSessionId(): string {
  cachedSessionId = retrieveSessionId();
  return cachedSessionId || storeSessionId(createSessionId());
}
