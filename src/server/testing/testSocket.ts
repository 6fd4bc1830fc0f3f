import { io } from 'socket.io-client';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';

type ReceivedAction = { type: string } & Record<string, unknown>;

/** A bare connection to the main socket that listens on the given channels. Rejects when it is refused. */
export async function connectSocket(origin: string, account: { userId: string; token: string }, joined: string[] = []) {
  const socket = io(origin, {
    query: { userId: account.userId },
    auth: { token: account.token },
    transports: ['websocket'],
    forceNew: true,
    reconnection: false,
  });
  const received: ReceivedAction[] = [];
  socket.on(SOCKET_EVENT_NAMES.ACTION, (action) => received.push(action));
  await new Promise<void>((resolve, reject) => {
    socket.on(SOCKET_EVENT_NAMES.CONNECT, resolve).on(SOCKET_EVENT_NAMES.CONNECT_ERROR, reject);
  });
  await socket.emitWithAck(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, { joined });

  return {
    socket,
    send: (action: unknown): Promise<SocketAcknowledgement> => socket.emitWithAck(SOCKET_EVENT_NAMES.ACTION, action),

    /** What has come since the last call. A round trip first, behind which nothing sent earlier can still be on its way. */
    async take() {
      if (socket.connected) await socket.emitWithAck(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, {});
      return received.splice(0);
    },
  };
}
