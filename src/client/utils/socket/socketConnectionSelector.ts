import { VisibleConnectionStatus } from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { SocketConnectionStatus, SocketReconnectionMode } from './socketConstants.ts';

export const selectSocketConnection = (state: RootState) => state.get('app').get('socketConnection');

export const selectSocketConnectionTime = (state: RootState) => selectSocketConnection(state).get('connectionTime');
export const selectSocketInterruptionTime = (state: RootState) => selectSocketConnection(state).get('interruptionTime');
export const selectSocketConnectionStatus = (state: RootState) => selectSocketConnection(state).get('status');
export const selectSocketReconnectionMode = (state: RootState) => selectSocketConnection(state).get('reconnectionMode');
export const selectVisibleConnectionStatus = (state: RootState) =>
  selectSocketConnection(state).get('visibleConnectionStatus');
export const selectSocketChannels = (state: RootState) => selectSocketConnection(state).get('channels');

export const selectIsSocketConnected = (state: RootState) =>
  selectSocketConnectionStatus(state) === SocketConnectionStatus.CONNECTED;
export const selectIsSocketDisconnected = (state: RootState) =>
  selectSocketConnectionStatus(state) === SocketConnectionStatus.DISCONNECTED;

/** Whether the user is told that there is no connection. A short interruption is not called that. */
export const selectIsVisiblyDisconnected = (state: RootState) =>
  selectVisibleConnectionStatus(state) === VisibleConnectionStatus.disconnected;

/** Whether a sent edit waits although the connection still counts as standing. */
export const selectIsSocketSilent = (state: RootState) => selectSocketConnection(state).get('isSilent');

/** True while a connection stands that is not the page's first one. What was sent in between has not arrived. */
export const selectIsSocketReconnected = (state: RootState) =>
  selectIsSocketConnected(state) && selectSocketReconnectionMode(state) !== SocketReconnectionMode.APP_LOAD;

/** False while the first connection is being made, and for a guest, who has none. */
export const selectHasSocketLostConnection = (state: RootState) =>
  selectSocketConnectionStatus(state) === SocketConnectionStatus.INTERRUPTED ||
  (Boolean(selectSocketConnectionTime(state)) && !selectIsSocketConnected(state));
