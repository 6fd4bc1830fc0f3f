/*
 * Reads whole tables in a thread of its own, so that the service can answer requests meanwhile.
 */
import { workerData } from 'node:worker_threads';
import { openForReading } from '#server/database/database.ts';
import { serveOrders } from '../../databaseThread.ts';
import { type FileUseOrder, readNamedFileIds } from './fileUse.ts';
import { listMakingWay, type MakingWayOrder } from './makingWay.ts';

const db = openForReading(workerData);
// Only a `MakingWayOrder` has `missing`.
serveOrders((order: FileUseOrder | MakingWayOrder) =>
  'missing' in order ? listMakingWay(db, order) : readNamedFileIds(db, order),
);
