import { del, get, keys, set } from 'idb-keyval';

/**
 * For values too large or too structured for local storage. The database ("keyval-store") opens at the first use.
 * With storage blocked the opening throws at once; `async` makes a rejection of that.
 */
export const idbKeyval = {
  /** Resolves once the database is open. */
  open: async () => void (await get('')),
  get: async (key: string) => get<unknown>(key),
  set: async (key: string, value: unknown) => set(key, value),
  del: async (key: string) => del(key),
  keys: async () => keys<string>(),
};
