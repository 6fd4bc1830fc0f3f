import * as database from '../../idb/qvObjectsIdb/qvObjectsIdb.ts';
import type { MessageToWorker } from '../utils/persistenceLayerCommunicationTypes.ts';
import { createPersistenceLayer } from './persistenceLayer.ts';

const handleMessage = createPersistenceLayer(database, (message) => postMessage(message));

addEventListener('message', ({ data }: MessageEvent<MessageToWorker>) => handleMessage(data));
