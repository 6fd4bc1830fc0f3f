import { expect, type Page } from '@playwright/test';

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
  method: 'getAll' | 'put' | 'delete',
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

export const readSnapshot = async (page: Page) => ((await callStore(page, SNAPSHOTS, 'getAll')) as Snapshot[])[0];
export const writeSnapshot = (page: Page, entry: unknown) => callStore(page, SNAPSHOTS, 'put', entry, 'cachedState');

export const waitForServiceWorker = (page: Page) => page.waitForFunction(() => navigator.serviceWorker.controller);

export async function waitUntilCached(page: Page) {
  await waitForServiceWorker(page);
  await expect.poll(() => readSnapshot(page)).toBeDefined();
}
