import type { Socket } from 'socket.io';
import type { SocketChannel } from '#common/utils/socket/socketChannels.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import type { Session } from '../sessions/sessionStore.ts';
import type { Relay } from './actionHandler.ts';
import { createReceiver } from './receiver.ts';

export type Connection = { socket: Socket; session: Session; channels: Set<SocketChannel> };

/** The open connections, and the way to them. */
export function createConnections(stores: Stores) {
  const open = new Set<Connection>();

  function deliverTo(connection: Connection, relays: readonly Relay[], isSender: boolean) {
    const receiver = createReceiver(stores, connection, isSender);
    for (const relay of relays) {
      const action = relay(receiver);
      if (action) connection.socket.emit(SOCKET_EVENT_NAMES.ACTION, { ...action, remote: true });
    }
  }

  return {
    add: (connection: Connection) => open.add(connection),
    remove: (connection: Connection) => open.delete(connection),

    deliver(relays: readonly Relay[], sender?: Connection) {
      for (const connection of open) deliverTo(connection, relays, connection === sender);
    },

    closeSession({ sid }: Session) {
      for (const { session, socket } of open) if (session.sid === sid) socket.disconnect(true);
    },
  };
}
