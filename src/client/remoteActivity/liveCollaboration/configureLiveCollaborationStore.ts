import { applyMiddleware, legacy_createStore as createStore, type Middleware, type Store } from 'redux';
import type { Action } from '#common/actions/actionTypes.ts';
import { isGlobalDebugEnabled } from '../../debug/debugUtil.ts';
import { liveDrawingReducer } from '../../element/drawing/liveDrawing/liveDrawingReducer.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { getStoreLogMiddleware } from '../../logger/storeLogging.ts';
import { addStateToWindowMiddleware } from '../../store/addStateToWindowMiddleware.ts';
import { combineSlices } from '../../store/combineSlices.ts';
import { liveCursorReducer } from './cursorTracking/liveCursorReducer.ts';
import { LiveCollaborationSocketManager } from './LiveCollaborationSocketManager.ts';
import { createLiveCollaborationSocketMiddleware } from './liveCollaborationSocketMiddleware.ts';

const liveCollaborationRootReducer = combineSlices({ liveCursor: liveCursorReducer, liveDrawing: liveDrawingReducer });

export type LiveCollaborationState = ReturnType<typeof liveCollaborationRootReducer>;
export type LiveCollaborationStore = Store<LiveCollaborationState, Action>;

/** A store of its own, so that a moving pointer reaches neither the application's middlewares nor the shell. */
export function configureLiveCollaborationStore(): LiveCollaborationStore {
  const manager = new LiveCollaborationSocketManager();
  const middleware = [
    createLiveCollaborationSocketMiddleware(manager),
    ...(isGlobalDebugEnabled() ? [addStateToWindowMiddleware('collab_')] : []),
    ...getStoreLogMiddleware(LoggerChannel.STORE_LOG_COLLAB),
  ];
  const store = createStore(liveCollaborationRootReducer, applyMiddleware(...(middleware as Middleware[])));
  manager.subscribeToLiveCollaborationStore(store);
  return store;
}
