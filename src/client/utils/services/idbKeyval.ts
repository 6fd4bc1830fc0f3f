import { del, get, keys, set } from 'idb-keyval';

/** For values too large or too structured for local storage. The database ("keyval-store") opens at the first use. */
export const idbKeyval = {
  get: (key: string) => get<unknown>(key),
  set: (key: string, value: unknown) => set(key, value),
  del: (key: string) => del(key),
  keys: () => keys<string>(),
};
