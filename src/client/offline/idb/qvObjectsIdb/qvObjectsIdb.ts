import { type IDBPDatabase, openDB } from 'idb';
import { logger } from '#client/logger/logger.ts';
import { removeKeptPictures } from '#client/utils/services/keptPictures.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import {
  QV_OBJECTS_DATABASE_NAME,
  QV_OBJECTS_DATABASE_VERSION,
  QvObjectsIdbIndexName,
  type QvObjectsIdbSchema,
  QvObjectsIdbStoreName,
} from './qvObjectsIdbTypes.ts';

type QvObjectsIdb = IDBPDatabase<QvObjectsIdbSchema>;

const { ELEMENTS } = QvObjectsIdbStoreName;
const LOG_PREFIX = `${QV_OBJECTS_DATABASE_NAME} (v${QV_OBJECTS_DATABASE_VERSION}): `;

/** A request for one record costs about as much as this many records of a request for a range. */
const SINGLE_READ_COST = 4;

let qvObjectsIdbPromise: Promise<QvObjectsIdb> | undefined;

function upgrade(database: QvObjectsIdb) {
  logger.info(`${LOG_PREFIX}Upgrading IndexedDB database to version ${QV_OBJECTS_DATABASE_VERSION}`);
  if (database.objectStoreNames.contains(ELEMENTS)) return;

  const store = database.createObjectStore(ELEMENTS, { keyPath: '_id' });
  store.createIndex(QvObjectsIdbIndexName.LOCATION_PARENT_ID, 'location.parentId');
  store.createIndex(QvObjectsIdbIndexName.CONTENT_LINK_TO, 'content.linkTo');
}

/** Each thread opens the database once. */
export function getQvObjectsIdb() {
  qvObjectsIdbPromise ??= openDB<QvObjectsIdbSchema>(QV_OBJECTS_DATABASE_NAME, QV_OBJECTS_DATABASE_VERSION, {
    upgrade,
  });
  return qvObjectsIdbPromise;
}

export async function getAllElementsInBatchesFromQvObjectsIdb(onBatch: (batch: QVElement[]) => void, batchSize = 1000) {
  const { store } = (await getQvObjectsIdb()).transaction(ELEMENTS);
  let batch = await store.getAll(null, batchSize);
  while (batch.length > 0) {
    onBatch(batch);
    batch = await store.getAll(IDBKeyRange.lowerBound(batch.at(-1)?._id, true), batchSize);
  }
}

/** Answers the records in the order of the ids, with an empty entry for each that is missing. */
export async function getElementsFromQvObjectsIdb(ids: string[]): Promise<(QVElement | undefined)[]> {
  if (ids.length === 0) return [];

  const { store } = (await getQvObjectsIdb()).transaction(ELEMENTS);
  const sortedIds = ids.toSorted();
  const range = IDBKeyRange.bound(sortedIds[0], sortedIds.at(-1));
  if (ids.length * SINGLE_READ_COST < (await store.count(range))) return Promise.all(ids.map((id) => store.get(id)));

  const stored = new Map((await store.getAll(range)).map((element) => [element._id, element]));
  return ids.map((id) => stored.get(id));
}

export async function addMultipleElementsToQvObjectsIdb(elements: QVElement[]) {
  if (elements.length === 0) return;
  const { store, done } = (await getQvObjectsIdb()).transaction(ELEMENTS, 'readwrite');
  await Promise.all([done, ...elements.map((element) => store.put(element))]);
}

export async function deleteMultipleElementsFromQvObjectsIdb(ids: string[]) {
  if (ids.length === 0) return;
  const { store, done } = (await getQvObjectsIdb()).transaction(ELEMENTS, 'readwrite');
  await Promise.all([done, ...ids.map((id) => store.delete(id))]);
}

/** Their pictures go with them. */
export async function clearAllElementsFromQvObjectsIdb() {
  await Promise.all([removeKeptPictures(), getQvObjectsIdb().then((database) => database.clear(ELEMENTS))]);
}
