import { noop } from 'es-toolkit';
import { SECOND } from '#common/utils/timeUtil.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';

/** Records by key. One without a value goes. */
export type RecordChanges = ReadonlyMap<string, unknown>;

/** Where records lie for good. Several keepers may share one, and both functions may fail. */
export type RecordShelf = {
  write(changes: RecordChanges): void | Promise<void>;
  /** The records whose keys begin so, and maybe others. */
  read(prefix: string): Iterable<[string, unknown]> | Promise<Iterable<[string, unknown]>>;
  /** Removes a record, and answers whether it was there. A shelf without others needs no such function. */
  take?(key: string): Promise<boolean>;
};

const SAVE_DELAY = 250;
const RETRY_DELAY = 5 * SECOND;

/**
 * Keeps records on a shelf. Each has a key of its own, so those who share the shelf never write over each other's. What
 * changes within a moment gets there together, or not at all.
 */
export function createRecordKeeper(shelf: RecordShelf) {
  /** What is not known yet to have got there. */
  const changes = new Map<string, unknown>();
  /** What is on its way there. */
  const underWay = new Map<string, unknown>();
  let writing: Promise<unknown> = Promise.resolve();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isFailing = false;
  const watchers = new Set<() => void>();

  function setFailing(next: boolean) {
    if (next === isFailing) return;
    isFailing = next;
    for (const watcher of watchers) watcher();
  }

  async function write(written: RecordChanges) {
    for (const [key, record] of written) underWay.set(key, record);
    try {
      await shelf.write(written);
      setFailing(false);
      // A record that has been removed, written and removed again looks as it did at first, but the shelf still gets it.
      const hasSettled = ([key, record]: [string, unknown]) =>
        changes.get(key) === record && underWay.get(key) === record;
      for (const change of written) if (hasSettled(change)) changes.delete(change[0]);
    } catch (error) {
      if (!isFailing) manuallyReportError({ errorMessage: 'Unable to store what is not saved yet', error });
      setFailing(true);
      timer ??= setTimeout(save, RETRY_DELAY);
    } finally {
      for (const [key, record] of written) if (underWay.get(key) === record) underWay.delete(key);
    }
  }

  /** Brings the shelf up to date at once. Call it before the process ends. */
  async function save() {
    clearTimeout(timer);
    timer = undefined;
    // Hundreds of uploads ask for this at the same moment.
    const isNew = ([key, record]: [string, unknown]) => !underWay.has(key) || underWay.get(key) !== record;
    const written = new Map([...changes].filter(isNew));
    if (written.size > 0) writing = Promise.all([writing, write(written)]).then(noop);
    await writing;
  }

  function put(key: string, record: unknown) {
    changes.set(key, record);
    timer ??= setTimeout(save, SAVE_DELAY);
  }

  return {
    save,
    put,
    remove: (key: string) => put(key, undefined),

    /** Removes a record. Of several who share the shelf, only the first is answered true. */
    async take(key: string) {
      await save();
      const isThere = changes.has(key) || !shelf.take || (await shelf.take(key).catch(() => true));
      put(key, undefined);
      return isThere;
    },

    /** The records whose keys begin so, as they are here and on the shelf. Never rejects. */
    async list(prefix: string): Promise<[string, unknown][]> {
      await save();
      const records = new Map<string, unknown>();
      try {
        for (const [key, record] of await shelf.read(prefix)) records.set(key, record);
      } catch (error) {
        manuallyReportError({ errorMessage: 'Unable to read what is not saved yet', error });
      }
      for (const [key, record] of changes) records.set(key, record);
      return [...records].filter(([key, record]) => key.startsWith(prefix) && record !== undefined);
    },

    getChanges: (): RecordChanges => changes,
    /** The shelf is full or out of order, so what has changed would be lost with the process. */
    isFailing: () => isFailing,
    /** Tells when that changes. */
    watchFailing(watcher: () => void) {
      watchers.add(watcher);
      return () => void watchers.delete(watcher);
    },
  };
}

export type RecordKeeper = ReturnType<typeof createRecordKeeper>;
