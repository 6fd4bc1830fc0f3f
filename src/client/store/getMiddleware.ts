import { compact } from 'es-toolkit';
import { createCanvasMiddleware } from '../canvas/middleware/canvasMiddleware.ts';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { boardNavigationMiddleware } from '../routing/boardNavigationMiddleware.ts';
import type { SocketManager } from '../utils/socket/SocketManager.ts';
import { createSocketMiddleware } from '../utils/socket/socketMiddleware.ts';
import { undoRedoMiddleware } from '../utils/undoRedo/middleware/undoRedoMiddleware.ts';
import { addMetaVersionToUpdateActionMiddleware } from './addMetaVersionToUpdateActionMiddleware.ts';
import { addStateToWindowMiddleware } from './addStateToWindowMiddleware.ts';
import { addTokensToActionMiddleware } from './addTokensToActionMiddleware.ts';
import { addUserToActionMiddleware } from './addUserToActionMiddleware.ts';
import { bulkingMiddleware } from './batching.ts';
import { elementContentDiffUpdateActionMiddleware } from './elementContentDiffUpdateActionMiddleware.ts';
import { forceElementLoadMiddleware } from './forceElementLoadMiddleware.ts';
import { historyMiddleware } from './history.ts';
import type { AppMiddleware, ThunkArg } from './storeTypes.ts';
import { createThunkMiddleware } from './thunkMiddleware.ts';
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
    addUserToActionMiddleware,
    addMetaVersionToUpdateActionMiddleware,
    addTokensToActionMiddleware,
    undoRedoMiddleware,
    userLogoutMiddleware,
    createCanvasMiddleware(thunkArg),
    historyMiddleware(),
    boardNavigationMiddleware,
    socketManager && createSocketMiddleware(socketManager),
    bulkingMiddleware(),
    elementContentDiffUpdateActionMiddleware,
    forceElementLoadMiddleware,
    isGlobalDebugEnabled() && addStateToWindowMiddleware(),
  ]);
