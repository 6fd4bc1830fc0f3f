import { workerData } from 'node:worker_threads';
import { openForReading } from '#server/database/database.ts';
import { serveOrders } from '../../databaseThread.ts';
import { type FileUseOrder, readNamedFileIds } from './fileUse.ts';

const db = openForReading(workerData);
serveOrders((order: FileUseOrder) => readNamedFileIds(db, order));
