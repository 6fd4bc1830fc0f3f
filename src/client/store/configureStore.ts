import type { StoreEnhancer } from 'redux';
import { electronStoreRehydrated } from '#common/electron/electronActions.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { getGlobalClientId } from '#common/uid/ClientIdInstance.ts';
import { drawClientId } from '#common/uid/clientId.ts';
import { isGlobalDebugEnabled } from '../debug/debugUtil.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { getDesktopIntegration } from '../platform/environment.ts';
import { createClientData } from '../user/clientDataReducer.ts';
import { getClientIdSelector } from '../user/clientDataSelector.ts';
import { NULL_CLIENT_ID } from '../user/currentUserConstants.ts';
import { isCurrentUserAvailable } from '../user/currentUserSelector.ts';
import { pageSendBuffer } from '../utils/socket/pageSendBuffer.ts';
import { SocketManager } from '../utils/socket/SocketManager.ts';
import { type AppStore, createAppStore } from './createAppStore.ts';
import { getMiddleware } from './getMiddleware.ts';
import { remoteStoreMiddleware } from './remoteStoreMiddleware.ts';
import { getShellInitialState, handOverState } from './shellState.ts';
import type { RootState, ThunkArg } from './storeTypes.ts';

type DeveloperTools = { __REDUX_DEVTOOLS_EXTENSION_COMPOSE__?: (enhancer: StoreEnhancer) => StoreEnhancer };

const getDeveloperToolsComposer = () =>
  isGlobalDebugEnabled() ? (globalThis as DeveloperTools).__REDUX_DEVTOOLS_EXTENSION_COMPOSE__ : undefined;

/** New elements and comments need a client id before the service has answered, and each tab one of its own. */
function withOwnClientId(snapshot: RootState) {
  const clientId = drawClientId();
  getGlobalClientId().assignClientId(clientId);
  return snapshot.setIn(['app', 'clientData'], createClientData(clientId));
}

/** A step can be taken back only in the page that has made it. */
const withoutUndoHistory = (snapshot: RootState) => snapshot.deleteIn(['undoRedo']);

/** The store of a web page, which holds the socket itself. */
function configureWebStore(snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const socketManager = new SocketManager(pageSendBuffer);
  const middleware = getMiddleware({ socketManager, thunkArg });
  const store = createAppStore(
    middleware,
    snapshot && withoutUndoHistory(withOwnClientId(snapshot)),
    getDeveloperToolsComposer(),
  );
  socketManager.subscribeToStore(store);
  return store;
}

/** The store of the desktop window, which mirrors the shell's. The shell holds the socket. */
function configureDesktopStore(bridge: DesktopIntegration, snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const shellState = getShellInitialState(bridge);
  // A shell that has just started knows nobody until the service answers.
  const ownState =
    snapshot && !(shellState && isCurrentUserAvailable(shellState))
      ? withoutUndoHistory(withOwnClientId(snapshot))
      : undefined;
  const store = createAppStore([...getMiddleware({ thunkArg }), remoteStoreMiddleware(bridge)], ownState ?? shellState);
  if (ownState) bridge.sendClientAction(handOverState(store.getState()));
  // A reloaded window goes on with the shell's user, and asks the service for no new client id.
  const clientId = getClientIdSelector(store.getState());
  if (clientId !== NULL_CLIENT_ID) getGlobalClientId().assignClientId(clientId);
  store.dispatch(electronStoreRehydrated(getDeviceId()));
  return store;
}

export function configureStore(snapshot?: RootState, thunkArg?: ThunkArg): AppStore {
  const bridge = getDesktopIntegration();
  return bridge ? configureDesktopStore(bridge, snapshot, thunkArg) : configureWebStore(snapshot, thunkArg);
}
