import { compact } from 'es-toolkit';
import { analyticsMiddleware } from '../analytics/analyticsMiddleware.ts';
import { createCanvasMiddleware } from '../canvas/middleware/canvasMiddleware.ts';
import { collisionDetectionMiddleware } from '../components/collision/collisionDetectionMiddleware.ts';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { closedBoardsMiddleware } from '../element/board/closedBoardsMiddleware.ts';
import { cloneActionMiddleware } from '../element/clone/cloneActionMiddleware.ts';
import { selectUnsavedCommentsOnCurrentBoardCount } from '../element/comment/store/commentsInputSelector.ts';
import { lineConnectionMiddleware } from '../element/line/lineConnectionMiddleware.ts';
import { remoteWritesMiddleware } from '../element/remoteWrites.ts';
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
import { remoteActivityMiddleware } from '../remoteActivity/remoteActivityMiddleware.ts';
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
import { filterStateRoutingMiddleware } from './filterStateRoutingMiddleware.ts';
import { forceElementLoadMiddleware } from './forceElementLoadMiddleware.ts';
import { historyMiddleware } from './history.ts';
import type { AppMiddleware, ThunkArg } from './storeTypes.ts';
import { createThunkMiddleware } from './thunkMiddleware.ts';
import { createUnsavedCommentsAlertMiddleware } from './unsavedCommentsAlertMiddleware.ts';
import { userLogoutMiddleware } from './userLogoutMiddleware.ts';

type MiddlewareOptions = {
  /** Only where this store holds the socket itself. */
  socketManager?: SocketManager;
  thunkArg?: ThunkArg;
};

/** The window's chain. The order matters: an action is stamped before it is recorded or sent. */
export const getMiddleware = ({ socketManager, thunkArg }: MiddlewareOptions = {}): AppMiddleware[] =>
  compact([
    createThunkMiddleware(thunkArg),
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG),
    createUnsavedCommentsAlertMiddleware(selectUnsavedCommentsOnCurrentBoardCount, (question) =>
      window.confirm(question),
    ),
    appServerReconnectionMiddleware,
    visibleConnectionStatusMiddleware,
    localCacheMiddleware,
    remoteActivityMiddleware,
    notificationsDataFetchMiddleware,
    notificationsFilteringMiddleware,
    desktopNotificationsMiddleware,
    cloneActionMiddleware,
    addUserToActionMiddleware,
    addMetaVersionToUpdateActionMiddleware,
    addTextBasesMiddleware,
    addTokensToActionMiddleware,
    onboardingMiddleware,
    undoRedoMiddleware,
    userLogoutMiddleware,
    createCanvasMiddleware(thunkArg),
    lineConnectionMiddleware,
    collisionDetectionMiddleware,
    historyMiddleware(),
    boardNavigationMiddleware,
    filterStateRoutingMiddleware,
    analyticsMiddleware,
    cancelAttachmentUploadMiddleware,
    saveCheckMiddleware,
    remoteWritesMiddleware,
    socketManager && createSocketMiddleware(socketManager),
    bulkingMiddleware(),
    elementContentDiffUpdateActionMiddleware,
    forceElementLoadMiddleware,
    closedBoardsMiddleware,
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_MAIN),
    isGlobalDebugEnabled() && addStateToWindowMiddleware(),
    SUPPORTS_PERSISTENCE_LAYER && persistenceMiddleware,
  ]);
