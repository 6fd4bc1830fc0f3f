import { createAppStore } from '#client/store/createAppStore.ts';
import { SocketManager } from '#client/utils/socket/SocketManager.ts';
import type { Host } from '../host/hostTypes.ts';
import { electronPersistedSendBuffer } from './electronPersistedSendBuffer.ts';
import { getElectronMainMiddleware } from './getElectronMainMiddleware.ts';

/** The shell's store: the window's reducers, and the socket. */
export function configureStore(host: Host, getToken: () => string | null) {
  const socketManager = new SocketManager(() => electronPersistedSendBuffer(host), { getToken });
  const store = createAppStore(getElectronMainMiddleware({ socketManager, host }));
  socketManager.subscribeToStore(store);
  return store;
}
