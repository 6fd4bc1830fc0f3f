import * as database from '../../idb/qvObjectsIdb/qvObjectsIdb.ts';
import { createRecordCompleter, type ShortMessage } from '../utils/recordDelta.ts';
import { createPersistenceLayer } from './persistenceLayer.ts';

const handleMessage = createPersistenceLayer(database, (message) => postMessage(message));
const completeRecord = createRecordCompleter();

addEventListener('message', ({ data }: MessageEvent<ShortMessage>) => handleMessage(completeRecord(data)));
