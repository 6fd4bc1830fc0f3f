import { workerData } from 'node:worker_threads';
import { openForReading } from '#server/database/database.ts';
import { serveOrders } from '../../databaseThread.ts';
import { createCommentStore } from '../comments/commentStore.ts';
import { createElementStore } from '../elementStore/elementStore.ts';
import { initialiseElementTypes } from '../elements/initialiseElementTypes.ts';
import { readEntries } from './searchIndex.ts';

initialiseElementTypes();
const db = openForReading(workerData);
const comments = createCommentStore(db);

// An element store remembers what it has read, and does not hear of what the service writes.
serveOrders(() => db.transaction(() => readEntries({ db, comments, elements: createElementStore(db, Date.now) })));
