import type { StoreEnhancer } from 'redux';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { localStoragePersistedSendBuffer } from '../utils/socket/localStorageSendBuffer.ts';
import { SocketManager } from '../utils/socket/SocketManager.ts';
import { type AppStore, createAppStore } from './createAppStore.ts';
import { getMiddleware } from './getMiddleware.ts';
import type { RootState, ThunkArg } from './storeTypes.ts';

type DeveloperTools = { __REDUX_DEVTOOLS_EXTENSION_COMPOSE__?: (enhancer: StoreEnhancer) => StoreEnhancer };

const getDeveloperToolsComposer = () =>
  isGlobalDebugEnabled() ? (globalThis as DeveloperTools).__REDUX_DEVTOOLS_EXTENSION_COMPOSE__ : undefined;

/** Two tabs that start from one snapshot would make equal element ids from its client id. */
const withoutClientId = (snapshot: RootState) => snapshot.deleteIn(['app', 'clientData']);

/** Transaction ids start anew with every page, and would join the old steps. */
const withoutUndoHistory = (snapshot: RootState) => snapshot.deleteIn(['undoRedo']);

/** The store of a web page, which holds the socket itself. */
export function configureStore(snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const socketManager = new SocketManager(localStoragePersistedSendBuffer);
  const middleware = getMiddleware({ socketManager, thunkArg });
  const store = createAppStore(
    middleware,
    snapshot && withoutUndoHistory(withoutClientId(snapshot)),
    getDeveloperToolsComposer(),
  );
  socketManager.subscribeToStore(store);
  return store;
}
