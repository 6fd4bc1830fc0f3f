import type { Server, Socket } from 'socket.io';
import type { SocketChannel } from '#common/utils/socket/socketChannels.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { Fields } from '../../http/input.ts';
import type { Stores } from '../../serviceContext.ts';
import type { Session } from '../sessions/sessionStore.ts';
import type { Relay } from './actionHandler.ts';
import { createReceiver, createRightsView, type Receiver } from './receiver.ts';
import { shareRelay } from './sharedRelay.ts';
import { writeTogether } from './writeTogether.ts';

export type Connection = { socket: Socket; session: Session; channels: Set<SocketChannel> };

type Listener = { connection: Connection; receiver: Receiver; isBusy: boolean };
export type Deliver = (relays: readonly Relay[], sender?: Connection) => void;

/** In characters. */
const MAX_BACKLOG = 8e6;

/** The client comes back by itself, as after any loss of the line, and reads its board anew. */
export function cutOff({ socket: { conn } }: Connection) {
  conn.close(true);
  // A farewell would wait behind all that is not being read.
  conn.request.socket.destroy();
}

/** The open connections, and the way to them. */
export function createConnections(io: Server, stores: Stores) {
  /** Each connection with the length of what waits for it. */
  const open = new Map<Connection, number>();

  /** Cuts off whoever reads too slowly: by then, the whole board is less than what waits. */
  function addToBacklogs(listeners: readonly Listener[], action: Fields) {
    const busyListeners = listeners.filter(({ isBusy }) => isBusy);
    const length = busyListeners.length > 0 ? JSON.stringify(action).length : 0;
    for (const { connection } of busyListeners) {
      const backlog = (open.get(connection) ?? 0) + length;
      if (backlog > MAX_BACKLOG) cutOff(connection);
      else open.set(connection, backlog);
    }
  }

  function send(relay: Relay, listeners: readonly Listener[], sender?: Connection) {
    const getAction = shareRelay(relay);
    const audiences = new Map<Fields, Listener[]>();
    for (const listener of listeners) {
      const { connection, receiver } = listener;
      const action = getAction(connection === sender ? { ...receiver, isSender: true } : receiver);
      const audience = action && audiences.get(action);
      if (audience) audience.push(listener);
      else if (action) audiences.set(action, [listener]);
    }
    for (const [action, audience] of audiences) {
      const socketIds = audience.map(({ connection }) => connection.socket.id);
      io.to(socketIds).emit(SOCKET_EVENT_NAMES.ACTION, { ...action, remote: true });
      addToBacklogs(audience, action);
    }
  }

  /** All that the work delivers goes by the rights as they are now, and reaches each connection in one write. */
  function deliverTogether(work: (deliver: Deliver) => void) {
    const view = createRightsView(stores);
    const listeners = [...open.keys()].map((connection) => ({
      connection,
      receiver: createReceiver(view, connection),
      isBusy: !connection.socket.conn.transport.writable,
    }));
    const lines = listeners.map(({ connection }) => connection.socket.conn);
    writeTogether(lines, () =>
      work((relays, sender) => {
        for (const relay of relays) send(relay, listeners, sender);
      }),
    );
  }

  return {
    add(connection: Connection) {
      open.set(connection, 0);
      connection.socket.conn.on('drain', () => {
        if (open.has(connection)) open.set(connection, 0);
      });
    },
    remove: (connection: Connection) => open.delete(connection),
    countOf: (userId: string) => [...open.keys()].filter(({ session }) => session.userId === userId).length,
    deliverTogether,
    deliver: (relay: Relay) => deliverTogether((deliver) => deliver([relay])),

    closeSession({ sid }: Session) {
      for (const { session, socket } of open.keys()) if (session.sid === sid) socket.disconnect(true);
    },
  };
}

export type Connections = ReturnType<typeof createConnections>;
