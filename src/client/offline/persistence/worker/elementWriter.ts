import { CacheOperationType } from '#client/cache/utils/cacheOperationTypes.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import type * as qvObjectsIdb from '../../idb/qvObjectsIdb/qvObjectsIdb.ts';
import type { PersistenceLayerAction } from '../utils/persistenceLayerCommunicationTypes.ts';

export type ElementDatabase = Omit<typeof qvObjectsIdb, 'getQvObjectsIdb'>;

const log = logger.createChannel(LoggerChannel.PERSISTENCE_LAYER_WORKER);

/** Writes operations in their order, and remembers the records that are out of date because a write failed. */
export function createElementWriter(database: ElementDatabase) {
  const unwrittenIds = new Set<string>();
  let writes = Promise.resolve();

  function enqueue(ids: string[], run: () => Promise<void>) {
    writes = writes.then(run).then(
      () => {
        for (const id of ids) unwrittenIds.delete(id);
      },
      (error) => {
        log.warn('Failed to write elements', error);
        for (const id of ids) unwrittenIds.add(id);
      },
    );
  }

  function write(action: PersistenceLayerAction) {
    switch (action.type) {
      case CacheOperationType.AddElements:
        return enqueue(action.elementIds, () => database.addMultipleElementsToQvObjectsIdb(action.elements));
      case CacheOperationType.RemoveElements:
        return enqueue(action.elementIds, () => database.deleteMultipleElementsFromQvObjectsIdb(action.elementIds));
      case CacheOperationType.ClearElements:
        return enqueue([], () => database.clearAllElementsFromQvObjectsIdb().then(() => unwrittenIds.clear()));
    }
  }

  async function isComplete() {
    await writes;
    return unwrittenIds.size === 0;
  }

  /** Rejects rather than answer a record without its last change. */
  async function readBack(ids: string[]) {
    await writes;
    if (ids.some((id) => unwrittenIds.has(id))) throw new Error('Some of the requested elements could not be stored');
    return database.getElementsFromQvObjectsIdb(ids);
  }

  return { write, isComplete, readBack };
}
