import { expect, type Page } from '@playwright/test';
import { maxBy } from 'es-toolkit';

export type Snapshot = {
  timestamp: number;
  storedElementIds: string[];
  state: { keys: string[]; items: unknown[] };
};

const SNAPSHOTS = { database: 'keyval-store', store: 'keyval' };
export const ELEMENTS = { database: 'qv-objects-idb', store: 'elements' };

export const callStore = (
  page: Page,
  place: typeof ELEMENTS,
  method: 'getAll' | 'getAllKeys' | 'put' | 'delete',
  ...args: unknown[]
) =>
  page.evaluate(
    async ({ database, store, method, args }) => {
      const resultOf = <Result>(request: IDBRequest<Result>) =>
        new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
      const connection = await resultOf(indexedDB.open(database));
      const records = connection.transaction(store, 'readwrite').objectStore(store);
      const result = await resultOf(Reflect.apply(records[method], records, args));
      connection.close();
      return result;
    },
    { ...place, method, args },
  );

/** Each page saves its own. */
export const readSnapshots = async (page: Page) => (await callStore(page, SNAPSHOTS, 'getAll')) as Snapshot[];
export const readSnapshot = async (page: Page) => maxBy(await readSnapshots(page), ({ timestamp }) => timestamp);

/** In the place of the one that is there. */
export async function writeSnapshot(page: Page, entry: unknown) {
  const [key] = (await callStore(page, SNAPSHOTS, 'getAllKeys')) as string[];
  await callStore(page, SNAPSHOTS, 'put', entry, key);
}

export const waitForServiceWorker = (page: Page) => page.waitForFunction(() => navigator.serviceWorker.controller);

export async function waitUntilCached(page: Page) {
  await waitForServiceWorker(page);
  await expect.poll(() => readSnapshot(page)).toBeDefined();
}
