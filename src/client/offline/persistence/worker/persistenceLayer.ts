/*
 * Runs the worker's side of the local element database. On creation it starts loading the stored
 * elements into an in-memory store, and the returned handler then sends each window message to its
 * task by type. Actions go to the database writer at once, but to the store only after the load,
 * and each one is followed by a recalculation of the selector results. Board fetches wait for the
 * same load and combine the store's state with what the writer reads back, while a flush asks the
 * writer alone.
 */
import { buildAddElementsCacheOperation } from '#client/cache/utils/cacheOperationDataBuilder.ts';
import { setDebugSettings } from '#client/debug/debugUtil.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import {
  type FetchBoardsRequest,
  type MessageToWindow,
  type MessageToWorker,
  type PersistenceLayerAction,
  PersistenceLayerMessageType,
} from '../utils/persistenceLayerCommunicationTypes.ts';
import { retrieveMultiBoardVisibleDescendants } from './cachedBoardFetching/retrieveBoards.ts';
import { createElementWriter, type ElementDatabase } from './elementWriter.ts';
import { createPersistenceLayerSelectorCalculator } from './selectorCalculation/persistenceLayerSelectorCalculator.ts';
import { createPersistenceLayerStore, type PersistenceLayerStore } from './store/persistenceLayerStore.ts';

const log = logger.createChannel(LoggerChannel.PERSISTENCE_LAYER_WORKER);

/** Answers whether the whole database could be read. */
async function initialisePersistenceLayerMemoryStore(store: PersistenceLayerStore, database: ElementDatabase) {
  const initialiserLog = logger.createChannel(LoggerChannel.PERSISTENCE_LAYER_WORKER_STORE_INITIALISER);
  const start = performance.now();
  try {
    await database.getAllElementsInBatchesFromQvObjectsIdb((batch) => {
      const operation = buildAddElementsCacheOperation(batch, 'INIT');
      // The builder may return nothing for a batch, and then there is nothing to dispatch.
      if (operation) store.dispatch(operation);
    });
    initialiserLog.info(`Initialised redux store in ${(performance.now() - start).toFixed(2)} ms`);
    return true;
  } catch (error) {
    initialiserLog.error('Failed to read the stored elements', error);
    return false;
  }
}

/** All that the worker does. Answers the handler of the window's messages. */
export function createPersistenceLayer(database: ElementDatabase, post: (message: MessageToWindow) => void) {
  const store = createPersistenceLayerStore();
  const writer = createElementWriter(database);
  const calculator = createPersistenceLayerSelectorCalculator(store, post);
  const memoryLoad = initialisePersistenceLayerMemoryStore(store, database);

  async function handleAction(action: PersistenceLayerAction) {
    // The write comes before the wait, so the writer gets the actions in the order in which they
    // arrive, and a slow load does not hold them up.
    writer.write(action);
    await memoryLoad;
    // A batch of the load may have been read before this change was written, so the change is
    // applied on top of it. Actions that wait for the same promise resume in their order of
    // arrival. A failed load does not stop them, since its result is not looked at here.
    store.dispatch(action);
    calculator.handleSelectorRecalculation();
  }

  async function handleFetchBoards({ requestId, payload: { boardIds } }: FetchBoardsRequest) {
    try {
      // After a failed load the store would lack elements, and a board would look emptier than it
      // is. The throw turns this into an error answer under the same request id.
      if (!(await memoryLoad)) throw new Error('The stored elements could not be read');
      const elements = await retrieveMultiBoardVisibleDescendants(boardIds, store.getState(), writer.readBack);
      post({ type: PersistenceLayerMessageType.FETCH_BOARDS_RESPONSE, requestId, payload: { boardIds, elements } });
    } catch (error) {
      post({ type: PersistenceLayerMessageType.FETCH_BOARDS_ERROR, requestId, payload: { boardIds, error } });
    }
  }

  async function handleFlush(requestId: string) {
    const isComplete = await writer.isComplete();
    post({ type: PersistenceLayerMessageType.FLUSH_RESPONSE, requestId, payload: { isComplete } });
  }

  return async function handleMessage(message: MessageToWorker) {
    log.info('Message received', message);
    switch (message.type) {
      case PersistenceLayerMessageType.INITIALISE_WORKER:
        return setDebugSettings(message.payload.debugSettings);
      case PersistenceLayerMessageType.ACTION:
        return handleAction(message.payload);
      case PersistenceLayerMessageType.FETCH_BOARDS_REQUEST:
        return handleFetchBoards(message);
      case PersistenceLayerMessageType.FLUSH_REQUEST:
        return handleFlush(message.requestId);
      default:
        return log.error('Unknown message type', message);
    }
  };
}
