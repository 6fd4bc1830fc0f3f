import { chunk } from 'es-toolkit';
import {
  buildAddElementsCacheOperation,
  buildRemoveElementsCacheOperation,
} from '#client/cache/utils/cacheOperationDataBuilder.ts';
import { type CacheOperation, CacheOperationType } from '#client/cache/utils/cacheOperationTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import {
  type MessageToWorker,
  type PersistenceLayerAction,
  PersistenceLayerMessageType,
} from './persistenceLayerCommunicationTypes.ts';

/** As many notes as can be made plain and copied to the worker in a fraction of a frame. */
const RECORDS_PER_MESSAGE = 100;

export const buildPersistenceLayerActionMessage = (payload: PersistenceLayerAction): MessageToWorker => ({
  type: PersistenceLayerMessageType.ACTION,
  payload,
});

/** The messages for one operation. Each is only put together when it is asked for. */
export function* buildOperationMessages(operation: CacheOperation<ImQVElement>): Generator<MessageToWorker> {
  if (operation.type !== CacheOperationType.AddElements) {
    yield buildPersistenceLayerActionMessage(operation);
    return;
  }

  const removal = buildRemoveElementsCacheOperation(operation.removedIds ?? [], operation.actionType);
  if (removal) yield buildPersistenceLayerActionMessage(removal);

  for (const records of chunk(operation.elements, RECORDS_PER_MESSAGE)) {
    const addition = buildAddElementsCacheOperation(records.map(toPlainElement), operation.actionType);
    if (addition) yield buildPersistenceLayerActionMessage(addition);
  }
}
