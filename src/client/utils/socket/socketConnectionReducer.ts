import { Map as ImMap, List, type MapOf } from 'immutable';
import { ELECTRON_APP_WAKE } from '#common/electron/electronConstants.ts';
import type { SocketChannel } from '#common/utils/socket/socketChannels.ts';
import type { VisibleConnectionStatusAction } from '../../offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import {
  VISIBLE_CONNECTION_STATUS_CHANGED,
  VisibleConnectionStatus,
} from '../../offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import type { ChannelsUpdatedAction, SocketConnectionAction } from './socketActions.ts';
import {
  CHANNELS_UPDATED,
  SOCKET_CLOCKS_CHANGED,
  SOCKET_CONNECT,
  SOCKET_DISCONNECT,
  SOCKET_INTERRUPTION,
  SOCKET_SILENCE_CHANGED,
  SOCKET_STORAGE_CHANGED,
  SocketConnectionStatus,
  SocketReconnectionMode,
} from './socketConstants.ts';

type SocketConnectionFields = {
  status: SocketConnectionStatus;
  visibleConnectionStatus: VisibleConnectionStatus;
  reconnectionMode: SocketReconnectionMode;
  channels: List<SocketChannel>;
  boardChannels: List<string>;
  /** The service's storage is full: edits wait, and their copy on this device may lie on the same disk. */
  isStorageFull: boolean;
  areClocksApart: boolean;
  /** A sent edit waits, and nothing comes. The line may be dead, which is certain only much later. */
  isSilent: boolean;
  connectionTime?: number;
  interruptionTime?: number;
  disconnectionTime?: number;
};

type SocketConnectionState = MapOf<SocketConnectionFields>;

const initialState: SocketConnectionState = ImMap<SocketConnectionFields>({
  status: SocketConnectionStatus.DISCONNECTED,
  visibleConnectionStatus: VisibleConnectionStatus.connecting,
  reconnectionMode: SocketReconnectionMode.APP_LOAD,
  channels: List(),
  boardChannels: List(),
  isStorageFull: false,
  areClocksApart: false,
  isSilent: false,
});

function updateChannels(state: SocketConnectionState, { joined, left, boardChannels }: ChannelsUpdatedAction) {
  const kept = state.get('channels').filter((channel) => !left.includes(channel));
  return state.set('channels', kept.concat(joined)).set('boardChannels', List(boardChannels));
}

export function socketConnectionReducer(
  state: SocketConnectionState = initialState,
  action: SocketConnectionAction | VisibleConnectionStatusAction | { type: typeof ELECTRON_APP_WAKE },
): SocketConnectionState {
  switch (action.type) {
    case SOCKET_CONNECT:
      return state.set('status', SocketConnectionStatus.CONNECTED).set('connectionTime', action.timestamp);
    case SOCKET_INTERRUPTION:
      return state
        .set('status', SocketConnectionStatus.INTERRUPTED)
        .set('reconnectionMode', SocketReconnectionMode.CONNECTION_LOST)
        .set('interruptionTime', action.timestamp);
    case SOCKET_DISCONNECT:
      return state
        .set('status', SocketConnectionStatus.DISCONNECTED)
        .set('reconnectionMode', SocketReconnectionMode.CONNECTION_LOST)
        .set('disconnectionTime', action.timestamp);
    case SOCKET_STORAGE_CHANGED:
      return state.set('isStorageFull', action.isFull);
    case SOCKET_CLOCKS_CHANGED:
      return state.set('areClocksApart', action.areApart);
    case SOCKET_SILENCE_CHANGED:
      return state.set('isSilent', action.isSilent);
    case CHANNELS_UPDATED:
      return updateChannels(state, action);
    case ELECTRON_APP_WAKE:
      return state.set('reconnectionMode', SocketReconnectionMode.APP_WAKE);
    case VISIBLE_CONNECTION_STATUS_CHANGED:
      return state.set('visibleConnectionStatus', action.status);
    default:
      return state;
  }
}
