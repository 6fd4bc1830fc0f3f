import { workerData } from 'node:worker_threads';
import { serveOrders } from '#server/app/databaseThread.ts';
import { notFound } from '#server/app/http/refusals.ts';
import { openForReading } from '#server/database/database.ts';
import { createCommentStore } from '../../comments/commentStore.ts';
import { createElementStore } from '../../elementStore/elementStore.ts';
import { initialiseElementTypes } from '../../elements/initialiseElementTypes.ts';
import { createUserStore } from '../../users/userStore.ts';
import type { BlockOrder } from './blockReader.ts';
import { readBlocks } from './readBlocks.ts';

initialiseElementTypes();
const db = openForReading(workerData);

serveOrders(({ elementId, options, ...asker }: BlockOrder) => {
  const elements = createElementStore(db, Date.now);
  const root = elements.get(elementId);
  if (!root) throw notFound('This has been deleted.');
  const stores = { elements, comments: createCommentStore(db), users: createUserStore(db) };
  return db.transaction(() => readBlocks({ ...stores, ...asker }, root, options));
});
