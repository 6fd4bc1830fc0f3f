import { withTimeout } from 'es-toolkit';
import { createStore, promisifyRequest } from 'idb-keyval';
import { SECOND } from '#common/utils/timeUtil.ts';
import { removeKeptPictures } from '../../utils/services/keptPictures.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import type { RecordChanges } from './recordKeeper.ts';

export const LAST_CHANGES_PREFIX = 'quorvine.lastChanges.';

const ANSWER_TIME = 10 * SECOND;

/** Local storage would not do: it reaches the disk up to a minute later, and a killed browser takes that along. */
const useDatabase = createStore('quorvine-unsaved', 'records');

/** Now and then a browser never answers. What is made then has to reach the service without the database. */
const useStore: typeof useDatabase = (mode, use) => withTimeout(() => useDatabase(mode, use), ANSWER_TIME);

/** Kept pictures are the first to go on a full device: they can be fetched again. */
const withRoom = <Result>(put: () => Promise<Result>) =>
  put().catch(async (error) => {
    if (await removeKeptPictures()) return put();
    throw error;
  });

const write = (changes: RecordChanges) =>
  withRoom(() =>
    useStore('readwrite', (store) => {
      for (const [key, record] of changes) {
        if (record === undefined) store.delete(key);
        else store.put(JSON.stringify(record), key);
      }
      // Without this, the changes of a page that goes are taken back.
      store.transaction.commit();
      return promisifyRequest(store.transaction);
    }),
  );

/**
 * Some browsers end every transaction with its page, so a page also leaves here what it is not sure of. Answers those
 * changes that the database has no room for. They stay here.
 */
async function takeOverLastChanges() {
  const left: [string, unknown][] = [];
  const keys = Array.from({ length: localStorageService.length }, (_, index) => localStorageService.key(index) ?? '');
  for (const key of keys.filter((name) => name.startsWith(LAST_CHANGES_PREFIX))) {
    const text = localStorageService.getItem(key) ?? '[]';
    // It goes first: two tabs that take over the same would bring back what the quicker one has dealt with by now.
    localStorageService.removeItem(key);
    const changes = (JSON.parse(text) as [string, unknown][]).map(
      ([name, record]) => [name, record ?? undefined] as const,
    );
    await write(new Map(changes)).catch(() => {
      trySetLocalStorageItem(key, text);
      for (const [name, record] of changes) left.push([name, record]);
    });
  }
  return left;
}

const take = (key: string) =>
  useStore('readwrite', async (store) => {
    const isThere = (await promisifyRequest(store.getKey(key))) !== undefined;
    store.delete(key);
    await promisifyRequest(store.transaction);
    return isThere;
  });

const withPrefix = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`);

async function readStored(prefix: string) {
  const range = withPrefix(prefix);
  const [keys, texts] = await useStore('readonly', (store) =>
    Promise.all([promisifyRequest(store.getAllKeys(range)), promisifyRequest<string[]>(store.getAll(range))]),
  );
  return keys.map((key, index): [string, unknown] => [String(key), JSON.parse(texts[index])]);
}

async function read(prefix: string) {
  const lastChanges = await takeOverLastChanges();
  try {
    return [...(await readStored(prefix)), ...lastChanges];
  } catch (error) {
    // On a full disk, some browsers do not even open a database.
    if (lastChanges.length === 0) throw error;
    return lastChanges;
  }
}

const move = (from: string, to: string) =>
  useStore('readwrite', async (store) => {
    const text = await promisifyRequest(store.get(from));
    if (text === undefined) return false;
    store.delete(from);
    store.put(text, to);
    await promisifyRequest(store.transaction);
    return true;
  });

/** Ends once the file itself is on the disk. A large one may take its time. */
const writeFile = async (key: string, file: File) =>
  withRoom(() =>
    useDatabase('readwrite', (store) => {
      store.put(file, key);
      return promisifyRequest(store.transaction);
    }),
  );

const readFile = (key: string) => useStore('readonly', (store) => promisifyRequest<File | undefined>(store.get(key)));

/** Removes the files whose keys begin so, but for those that a record names whose key begins with `recordPrefix`. */
const removeUnnamedFiles = (filePrefix: string, recordPrefix: string) =>
  useStore('readwrite', async (store) => {
    const keys = await promisifyRequest(store.getAllKeys(withPrefix(filePrefix)));
    if (keys.length === 0) return;
    const records = await promisifyRequest<string[]>(store.getAll(withPrefix(recordPrefix)));
    for (const key of keys) if (!records.some((text) => text.includes(String(key)))) store.delete(key);
    await promisifyRequest(store.transaction);
  });

/** The database in which all tabs of this device keep what the service does not have yet. */
export const deviceShelf = { write, read, take, move, writeFile, readFile, removeUnnamedFiles };
