/*
 * Connects the worker's message event to the persistence layer and the picture keeper. One
 * completer serves all messages, and both handlers get the completed message, the keeper without
 * waiting for the layer.
 */
import * as database from '../../idb/qvObjectsIdb/qvObjectsIdb.ts';
import { createRecordCompleter, type ShortMessage } from '../utils/recordDelta.ts';
import { createPersistenceLayer } from './persistenceLayer.ts';
import { createPictureKeeper } from './pictureKeeper.ts';

const handleMessage = createPersistenceLayer(database, (message) => postMessage(message));
const keepPictures = createPictureKeeper(database);
const completeRecord = createRecordCompleter();

addEventListener('message', ({ data }: MessageEvent<ShortMessage>) => {
  const message = completeRecord(data);
  void handleMessage(message);
  keepPictures(message);
});
