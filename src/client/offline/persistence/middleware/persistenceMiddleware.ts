import { deriveCacheOperation } from '#client/cache/utils/cacheOperationDataBuilder.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getDebugSettings } from '#client/debug/debugUtil.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import { getIsLocalCacheHydrated } from '#client/store/localCacheSelector.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { CURRENT_USER_SET } from '#client/user/currentUserConstants.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getClientConfig } from '#client/utils/getClientConfig.ts';
import {
  RESOURCES_CACHED,
  RESOURCES_FETCHED_FROM_CACHE,
} from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { ActionSource, type AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { isUserChange } from '../../userChange.ts';
import { clearStoredElements } from '../clearStoredElements.ts';
import { announceEmptiedDatabase, onEmptiedDatabase } from '../emptiedDatabase.ts';
import { type MessageToWindow, PersistenceLayerMessageType } from '../utils/persistenceLayerCommunicationTypes.ts';
import {
  buildOperationMessages,
  buildPersistenceLayerActionMessage,
} from '../utils/persistenceLayerMessageBuilders.ts';
import { isPersistenceLayerEnabled } from '../utils/persistenceLayerSupport.ts';
import { getPersistenceLayerWorkerInstance } from '../worker/persistenceLayerWorkerInstance.ts';
import { createElementPurge } from './elementPurge.ts';

const log = logger.createChannel(LoggerChannel.PERSISTENCE_LAYER_MIDDLEWARE);

/**
 * False for what only moves records between the database and the store. A purge that marks no board as cached
 * drops what has left a board at the service, and that must leave the database too.
 */
const shouldHandleAction = (action: AppAction) =>
  flattenBatch(action).every(
    ({ type, source }) =>
      source !== ActionSource.WORKER && type !== RESOURCES_CACHED && type !== RESOURCES_FETCHED_FROM_CACHE,
  );

/** Keeps the element database in step with the store. It stands last, where it sees what the reducers see. */
export const persistenceMiddleware: AppMiddleware = (store) => (next) => {
  const { dispatch, getState } = store;
  const worker = getPersistenceLayerWorkerInstance();
  const purgeAfter = createElementPurge(store);
  let enabled = false;

  function dispatchWorkerAction(message: MessageToWindow) {
    if (message.type === PersistenceLayerMessageType.ACTION)
      dispatch({ ...message.action, source: ActionSource.WORKER });
  }

  function postChanges(action: AppAction, before?: ImQVElementMap) {
    const operation = deriveCacheOperation(action, getElements(getState()), before);
    if (!operation) return;
    const start = performance.now();
    worker.postMessages(buildOperationMessages(operation));
    log.debug(`Post message took ${(performance.now() - start).toFixed(2)} ms.`, action.type);
  }

  function postCurrentBoard() {
    const action = currentBoardIdSet({ boardId: getCurrentBoardId(getState()), restored: false });
    worker.postMessages([buildPersistenceLayerActionMessage(action)]);
  }

  function enable({ isStored }: { isStored: boolean }) {
    log.info('Enabled for the current user');
    enabled = true;
    // What an earlier run has left may be somebody else's, or long deleted.
    if (!isStored) {
      worker.clearElements();
      void worker.flush().then(() => announceEmptiedDatabase(getCurrentUserId(getState())));
    }
    worker.onMessage(dispatchWorkerAction);
    const payload = { debugSettings: getDebugSettings(), filesOrigin: getClientConfig().aws?.s3MediaStorageUrl };
    worker.postMessages([{ type: PersistenceLayerMessageType.INITIALISE_WORKER, payload }]);
    // The first board may have arrived before the user's record.
    if (!isStored) postChanges({ type: CURRENT_USER_SET });
    postCurrentBoard();
  }

  function disable() {
    log.info('Disabled for the current user');
    if (enabled) worker.clearElements();
    else void clearStoredElements();
    enabled = false;
    worker.removeMessageListener(dispatchWorkerAction);
  }

  onEmptiedDatabase((userId) => {
    if (enabled && userId === getCurrentUserId(getState())) postChanges({ type: CURRENT_USER_SET });
  });

  // Who is known from the start is the one whose elements are stored.
  if (isPersistenceLayerEnabled(getState())) {
    enable({ isStored: true });
    // A reloaded desktop window starts from the shell's state, which is ahead of the database.
    if (!getIsLocalCacheHydrated(getState())) postChanges({ type: CURRENT_USER_SET });
  }

  return (action) => {
    if (isUserChange(action)) disable();

    const before = getElements(getState());
    const result = next(action);

    if (action.type === CURRENT_USER_SET && enabled !== isPersistenceLayerEnabled(getState())) {
      if (enabled) disable();
      else enable({ isStored: false });
    } else if (enabled && shouldHandleAction(action)) {
      postChanges(action, before);
      if (action.type === CURRENT_BOARD_ID_SET) postCurrentBoard();
      purgeAfter(action);
    }
    return result;
  };
};
