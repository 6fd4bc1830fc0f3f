import { io, type Socket } from 'socket.io-client';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { removeCursor, type updateCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import { CURSOR_UPDATE, type CursorType } from '#common/users/liveCursor/liveCursorConstants.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import { getCurrentUserToken } from '../../auth/authService.ts';
import { endLiveDrawing } from '../../element/drawing/liveDrawing/liveDrawingActions.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import type { LiveCollaborationStore } from './configureLiveCollaborationStore.ts';
import { getLiveCursorPositions } from './cursorTracking/liveCursorSelector.ts';

/** The second connection, for what is worth nothing a moment later. It comes back by itself and repeats nothing. */
export class LiveCollaborationSocketManager {
  #store?: LiveCollaborationStore;
  #socket?: Socket;
  #channel?: string;
  #cursorType?: CursorType;

  subscribeToLiveCollaborationStore(store: LiveCollaborationStore) {
    this.#store = store;
  }

  connectSocket({ channel, userId }: { channel: string; userId: string }) {
    this.disconnectSocket();
    this.#channel = channel;
    this.#socket = io(getClientConfig().collaboration?.url, {
      query: { userId },
      auth: (send) => send({ token: getCurrentUserToken() }),
      transports: ['websocket', 'polling'],
      tryAllTransports: true,
      forceNew: true,
    })
      .on(SOCKET_EVENT_NAMES.CONNECT, () => this.#emit(SOCKET_EVENT_NAMES.JOIN_ROOM, { channel: this.#channel }))
      .on(SOCKET_EVENT_NAMES.DISCONNECT, () => this.#forgetOthers())
      .on(SOCKET_EVENT_NAMES.ACTION, (action: AppAction) => this.#store?.dispatch(action));
  }

  updateChannel({ channel }: { channel: string }) {
    this.#channel = channel;
    // The service takes a connection off its last board by itself, and removes what was still on its way from there.
    this.#emit(SOCKET_EVENT_NAMES.JOIN_ROOM, { channel });
  }

  disconnectSocket() {
    this.#socket?.removeAllListeners().disconnect();
    this.#socket = undefined;
  }

  emitAction(action: AppAction) {
    if (!isAction<ReturnType<typeof updateCursor>>(action, CURSOR_UPDATE)) {
      return this.#emit(SOCKET_EVENT_NAMES.ACTION, action);
    }
    // Whoever has come since the tool was taken up learns of it with the next move.
    this.#cursorType = action.cursorType ?? this.#cursorType;
    this.#emit(SOCKET_EVENT_NAMES.ACTION, { ...action, cursorType: this.#cursorType });
  }

  #emit(eventName: string, payload: object) {
    if (this.#socket?.connected) this.#socket.emit(eventName, payload);
  }

  /** Who leaves while the line is down is never heard leaving. Those who stay show again with their next move. */
  #forgetOthers() {
    const store = this.#store;
    if (!store) return;
    for (const userId of getLiveCursorPositions(store.getState()).keys()) store.dispatch(removeCursor({ userId }));
    for (const userId of store.getState().get('liveDrawing').keys()) store.dispatch(endLiveDrawing(userId));
  }
}
