import type { StoreEnhancer } from 'redux';
import { electronStoreRehydrated } from '#common/electron/electronActions.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { getGlobalClientId } from '#common/uid/ClientIdInstance.ts';
import { isCurrentUserInitialised } from '../app/initialisation/initialisationSelector.ts';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { getDesktopIntegration } from '../platform/environment.ts';
import { getClientIdSelector } from '../user/clientDataSelector.ts';
import { pageSendBuffer } from '../utils/socket/pageSendBuffer.ts';
import { SocketManager } from '../utils/socket/SocketManager.ts';
import { type AppStore, createAppStore } from './createAppStore.ts';
import { getMiddleware } from './getMiddleware.ts';
import { remoteStoreMiddleware } from './remoteStoreMiddleware.ts';
import { getShellInitialState } from './shellState.ts';
import type { RootState, ThunkArg } from './storeTypes.ts';

type DeveloperTools = { __REDUX_DEVTOOLS_EXTENSION_COMPOSE__?: (enhancer: StoreEnhancer) => StoreEnhancer };

const getDeveloperToolsComposer = () =>
  isGlobalDebugEnabled() ? (globalThis as DeveloperTools).__REDUX_DEVTOOLS_EXTENSION_COMPOSE__ : undefined;

/** Two tabs that start from one snapshot would make equal element ids from its client id. */
const withoutClientId = (snapshot: RootState) => snapshot.deleteIn(['app', 'clientData']);

/** Transaction ids start anew with every page, and would join the old steps. */
const withoutUndoHistory = (snapshot: RootState) => snapshot.deleteIn(['undoRedo']);

/** The store of a web page, which holds the socket itself. */
function configureWebStore(snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const socketManager = new SocketManager(pageSendBuffer);
  const middleware = getMiddleware({ socketManager, thunkArg });
  const store = createAppStore(
    middleware,
    snapshot && withoutUndoHistory(withoutClientId(snapshot)),
    getDeveloperToolsComposer(),
  );
  socketManager.subscribeToStore(store);
  return store;
}

/** The store of the desktop window, which mirrors the shell's. The shell holds the socket. */
function configureDesktopStore(bridge: DesktopIntegration, snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const initialState = getShellInitialState(bridge) ?? (snapshot && withoutUndoHistory(withoutClientId(snapshot)));
  const store = createAppStore([...getMiddleware({ thunkArg }), remoteStoreMiddleware(bridge)], initialState);
  // A reloaded window goes on with the shell's user, and asks the service for no new client id.
  if (isCurrentUserInitialised(store.getState()))
    getGlobalClientId().assignClientId(getClientIdSelector(store.getState()));
  store.dispatch(electronStoreRehydrated(getDeviceId()));
  return store;
}

export function configureStore(snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const bridge = getDesktopIntegration();
  return bridge ? configureDesktopStore(bridge, snapshot, thunkArg) : configureWebStore(snapshot, thunkArg);
}
