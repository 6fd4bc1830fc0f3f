import { compact } from 'es-toolkit';
import { analyticsMiddleware } from '../analytics/analyticsMiddleware.ts';
import { createCanvasMiddleware } from '../canvas/middleware/canvasMiddleware.ts';
import { collisionDetectionMiddleware } from '../components/collision/collisionDetectionMiddleware.ts';
import { lostWorkMiddleware } from '../components/error/lostWorkMiddleware.ts';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { closedBoardsMiddleware } from '../element/board/closedBoardsMiddleware.ts';
import { cloneActionMiddleware } from '../element/clone/cloneActionMiddleware.ts';
import { commentDraftMiddleware } from '../element/comment/store/commentDraftMiddleware.ts';
import { selectUnsavedCommentsOnCurrentBoardCount } from '../element/comment/store/commentsInputSelector.ts';
import { refusedStrokesMiddleware } from '../element/drafts/refusedStrokesMiddleware.ts';
import { lineConnectionMiddleware } from '../element/line/lineConnectionMiddleware.ts';
import { remoteWritesMiddleware } from '../element/remoteWrites.ts';
import { logger } from '../logger/logger.ts';
import { LoggerChannel } from '../logger/loggerConstants.ts';
import { getStoreLogMiddleware } from '../logger/storeLogging.ts';
import { notificationsDataFetchMiddleware } from '../notifications/notificationsDataFetchMiddleware.ts';
import { notificationsFilteringMiddleware } from '../notifications/notificationsFilteringMiddleware.ts';
import { desktopNotificationsMiddleware } from '../notifications/push/desktopNotificationsMiddleware.ts';
import { appServerReconnectionMiddleware } from '../offline/appServerConnection/appServerReconnectionMiddleware.ts';
import { localCacheMiddleware } from '../offline/cache/localCacheMiddleware.ts';
import { persistenceMiddleware } from '../offline/persistence/middleware/persistenceMiddleware.ts';
import { SUPPORTS_PERSISTENCE_LAYER } from '../offline/persistence/utils/persistenceLayerSupport.ts';
import { visibleConnectionStatusMiddleware } from '../offline/visibleConnectionStatus/visibleConnectionStatusMiddleware.ts';
import { departedElementsMiddleware } from '../remoteActivity/departedElementsMiddleware.ts';
import { remoteActivityMiddleware } from '../remoteActivity/remoteActivityMiddleware.ts';
import { trashedDropMiddleware } from '../remoteActivity/trashedDropMiddleware.ts';
import { boardNavigationMiddleware } from '../routing/boardNavigationMiddleware.ts';
import type { SocketManager } from '../utils/socket/SocketManager.ts';
import { saveCheckMiddleware } from '../utils/socket/saveCheck.ts';
import { createSocketMiddleware } from '../utils/socket/socketMiddleware.ts';
import { undoRedoMiddleware } from '../utils/undoRedo/middleware/undoRedoMiddleware.ts';
import { onboardingMiddleware } from '../workspace/onboarding/onboardingMiddleware.ts';
import { addMetaVersionToUpdateActionMiddleware } from './addMetaVersionToUpdateActionMiddleware.ts';
import { addStateToWindowMiddleware } from './addStateToWindowMiddleware.ts';
import { addTextBasesMiddleware } from './addTextBasesMiddleware.ts';
import { addTokensToActionMiddleware } from './addTokensToActionMiddleware.ts';
import { addUserToActionMiddleware } from './addUserToActionMiddleware.ts';
import { bulkingMiddleware } from './batching.ts';
import { cancelAttachmentUploadMiddleware } from './cancelAttachmentUploadMiddleware.ts';
import { elementContentDiffUpdateActionMiddleware } from './elementContentDiffUpdateActionMiddleware.ts';
import { createFailedActionsMiddleware } from './failedActionsMiddleware.ts';
import { filterStateRoutingMiddleware } from './filterStateRoutingMiddleware.ts';
import { forceElementLoadMiddleware, loadCurrentBoardAnew } from './forceElementLoadMiddleware.ts';
import { historyMiddleware } from './history.ts';
import type { AppMiddleware, ThunkArg } from './storeTypes.ts';
import { createThunkMiddleware } from './thunkMiddleware.ts';
import { createUnsavedCommentsAlertMiddleware } from './unsavedCommentsAlertMiddleware.ts';
import { userLogoutMiddleware } from './userLogoutMiddleware.ts';

type MiddlewareOptions = {
  /** Absent in the desktop window, whose socket the shell holds. */
  socketManager?: SocketManager;
  thunkArg?: ThunkArg;
};

/** The stages of the window's chain, in the order in which an action passes them. */
export const getStages = ({ socketManager, thunkArg }: MiddlewareOptions = {}) => ({
  // Thunks are run here, and a navigation can be refused before anything has answered to it.
  intake: [
    createThunkMiddleware(thunkArg),
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG),
    createUnsavedCommentsAlertMiddleware(selectUnsavedCommentsOnCurrentBoardCount, (question) =>
      window.confirm(question),
    ),
  ],
  // What an action needs is seen to before it goes on: the connection's status, missing elements, unknown people.
  preparation: [
    appServerReconnectionMiddleware,
    visibleConnectionStatusMiddleware,
    localCacheMiddleware,
    remoteActivityMiddleware,
    trashedDropMiddleware,
    departedElementsMiddleware,
    notificationsDataFetchMiddleware,
    notificationsFilteringMiddleware,
    desktopNotificationsMiddleware,
  ],
  // A clone's change is readdressed first: the stamps are about the element that it changes in the end.
  stamps: [
    cloneActionMiddleware,
    addUserToActionMiddleware,
    addMetaVersionToUpdateActionMiddleware,
    addTextBasesMiddleware,
    addTokensToActionMiddleware,
  ],
  // A step repeats the readdressed change, so it is recorded behind that. A tour first drops what it forbids.
  undoSteps: [onboardingMiddleware, undoRedoMiddleware],
  // Consequences join the undo step of their cause, so the cause has its transaction by now.
  consequences: [
    userLogoutMiddleware,
    commentDraftMiddleware,
    lostWorkMiddleware,
    refusedStrokesMiddleware,
    createCanvasMiddleware(thunkArg),
    lineConnectionMiddleware,
    cancelAttachmentUploadMiddleware,
  ],
  // Elements make way for what has its final place.
  collisions: [collisionDetectionMiddleware],
  // Requests to the history end here: the location change that they lead to passes the chain by itself.
  address: [historyMiddleware(), boardNavigationMiddleware, filterStateRoutingMiddleware],
  // Observers only watch what the stages above have let through.
  observers: [analyticsMiddleware],
  // The socket sends actions with all their stamps. The question whether an edit is saved must follow that edit.
  service: [saveCheckMiddleware, remoteWritesMiddleware, socketManager && createSocketMiddleware(socketManager)],
  // The first two let everything pass today. One waits for a kind of action that comes in crowds: named to it, they
  // reach the reducers as a batch. The other waits for a batch with an ignore marker, and splits it once its members
  // share one undo step. What the reducers then lack is fetched, and what has been closed to the user is forgotten. Others'
  // actions on which they fail are left out.
  application: [
    bulkingMiddleware(),
    elementContentDiffUpdateActionMiddleware,
    forceElementLoadMiddleware,
    closedBoardsMiddleware,
    createFailedActionsMiddleware(loadCurrentBoardAnew),
  ],
  // The log, the console and the element database see exactly what the reducers see.
  records: [
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_MAIN),
    isGlobalDebugEnabled() && addStateToWindowMiddleware(),
    SUPPORTS_PERSISTENCE_LAYER && persistenceMiddleware,
  ],
});

export function getMiddleware(options?: MiddlewareOptions): AppMiddleware[] {
  logger
    .createChannel(LoggerChannel.PLATFORM_SUPPORT)
    .info(`Persistence layer - ${SUPPORTS_PERSISTENCE_LAYER ? 'enabling' : 'not enabled'}`);
  return compact(Object.values(getStages(options)).flat());
}
