import { noop, once } from 'es-toolkit';
import { randomString } from '#common/uid/randomString.ts';
import { DAY, getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';

/** Names this page among all that the browser has open, and begins with its time. A reload makes another one of it. */
export const PAGE_ID = `${getCurrentTime().toString(36)}-${randomString(8)}`;

const ANSWER_TIME = 3 * SECOND;

const PREFIX = 'quorvine-page-';
const getDatabaseName = (pageId: string) => PREFIX + pageId;

const connect = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const opening = indexedDB.open(getDatabaseName(PAGE_ID));
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });

/** A page that was killed could not do it. That of an open one would go only with it, and keep `isPageOpen` waiting. */
async function removeOldDatabases() {
  for (const { name = '' } of await indexedDB.databases()) {
    const isOld = Number.parseInt(name.slice(PREFIX.length), 36) < getCurrentTime() - DAY;
    if (name.startsWith(PREFIX) && isOld) indexedDB.deleteDatabase(name);
  }
}

async function connectUntilGone() {
  const database = await connect();
  window.addEventListener('pagehide', ({ persisted }) => {
    // A page that the browser keeps may come back, with its editors.
    if (persisted) return;
    database.close();
    indexedDB.deleteDatabase(database.name);
  });
  await removeOldDatabases();
}

/**
 * Lets other tabs know that this page is open, even while the browser has frozen it. A database cannot be deleted as long
 * as somebody is connected to it, and a connection ends with its page, however that ends. A lock would say the same, but
 * a page that comes over plain HTTP has none.
 */
export const showPageAsOpen = once(() => connectUntilGone().catch(noop));

/** In doubt, a page counts as open. */
export const isPageOpen = (pageId: string) =>
  new Promise<boolean>((resolve) => {
    const deletion = indexedDB.deleteDatabase(getDatabaseName(pageId));
    deletion.onsuccess = () => resolve(false);
    deletion.onerror = () => resolve(true);
    deletion.onblocked = () => resolve(true);
    // Behind a question that still waits for that page to close, this one gets no answer.
    setTimeout(resolve, ANSWER_TIME, true);
  });
