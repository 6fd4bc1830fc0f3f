import type { Server as HttpServer } from 'node:http';
import { type DefaultEventsMap, Server } from 'socket.io';
import { isAppError } from '#common/error/AppError.ts';
import {
  COLLABORATION_NAMESPACE,
  DEFAULT_SOCKET_INTERVAL,
  DEFAULT_SOCKET_TIMEOUT,
  INSUFFICIENT_STORAGE,
  SOCKET_EVENT_NAMES,
  SOCKET_SERVER_EVENT_NAMES,
} from '#common/utils/socket/socketConstants.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { isWriteFailure } from '../../../database/database.ts';
import { anyFields, listOf, optional, record, text } from '../../parsers.ts';
import type { Publisher } from '../../publisher.ts';
import type { Stores } from '../../serviceContext.ts';
import { isAddressBanned } from '../admin/addressRules.ts';
import { serveCollaboration } from '../collaboration/collaborationSocket.ts';
import { createPresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { toChannels } from './actionHandler.ts';
import { applyEmission, getPermissionTokens } from './applyEmission.ts';
import { type Connection, createConnections } from './connections.ts';
import { forgetOldEmissions } from './emissionStore.ts';
import { requireSession } from './handshake.ts';

/** Drawings and batches are large, and a message that cuts the connection would hold up all later ones. */
const MAX_MESSAGE_SIZE = 64 * 1024 * 1024;

type MessageHandler = (payload: unknown, connection: Connection) => void | Promise<void>;

const parseChannelsUpdate = record({ joined: optional(listOf(text)), left: optional(listOf(text)) });

/** Any name is kept: the right is tested at each delivery, and the token that gives it may still be on its way. */
const updateChannels: MessageHandler = (payload, { channels }) => {
  const { joined = [], left = [] } = parseChannelsUpdate(payload);
  for (const channel of left) channels.delete(channel);
  for (const channel of joined) channels.add(channel);
};

async function attempt(work: () => void | Promise<void>): Promise<SocketAcknowledgement> {
  try {
    await work();
    return { status: 200 };
  } catch (error) {
    if (isAppError(error)) return { status: error.status, error: true, name: error.name, code: error.code };
    console.error('A socket message failed:', error);
    return { status: isWriteFailure(error) ? INSUFFICIENT_STORAGE : 500, error: true };
  }
}

/** The socket over which signed-in clients send their changes and hear of everybody else's. */
export function attachMainSocket(httpServer: HttpServer, stores: Stores): Publisher & { close(): Promise<void> } {
  const io = new Server<DefaultEventsMap, DefaultEventsMap, DefaultEventsMap, { session: Session }>(httpServer, {
    serveClient: false,
    cors: { origin: '*' },
    pingInterval: DEFAULT_SOCKET_INTERVAL,
    pingTimeout: DEFAULT_SOCKET_TIMEOUT,
    maxHttpBufferSize: MAX_MESSAGE_SIZE,
    allowRequest: ({ socket }, decide) => decide(null, !isAddressBanned(stores.db, socket.remoteAddress)),
  });
  const connections = createConnections(stores);
  const publish: Publisher['publish'] = (channels, action) => connections.deliver([toChannels(channels, action)]);
  const presence = createPresenceRegistry(publish, (id) => !!stores.users.get(id)?.settings?.enableAnonymousViewing);
  const collaboration = serveCollaboration(io.of(COLLABORATION_NAMESPACE), stores);
  const messagesInHand = new Set<Promise<void>>();

  function closeSession(session: Session) {
    connections.closeSession(session);
    collaboration.closeSession(session);
  }

  function closeBanned() {
    for (const { conn } of [...io.sockets.sockets.values(), ...io.of(COLLABORATION_NAMESPACE).sockets.values()]) {
      if (isAddressBanned(stores.db, conn.remoteAddress)) conn.close();
    }
  }

  const receiveAction: MessageHandler = async (payload, connection) => {
    const action = anyFields(payload);
    await stores.permissionTokens.present(connection.session, getPermissionTokens(action));
    connections.deliver(applyEmission(action, stores, presence, connection.session), connection);
  };

  async function answer(handle: MessageHandler, connection: Connection, args: unknown[]) {
    const isSignedIn = () => stores.sessions.get(connection.session.sid) !== undefined;
    const acknowledge = args.at(-1);

    // Without an answer the client keeps the edit until its user signs in again.
    if (isSignedIn()) {
      const acknowledgement = await attempt(() => handle(args[0], connection));
      if (typeof acknowledge === 'function') acknowledge(acknowledgement);
    }
    if (!isSignedIn()) closeSession(connection.session);
  }

  function serve(connection: Connection) {
    let last = Promise.resolve();
    const inTurn = (work: () => void | Promise<void>) => {
      const turn = last.then(work).catch((error) => console.error('A socket message failed:', error));
      last = turn;
      messagesInHand.add(turn);
      turn.then(() => messagesInHand.delete(turn));
    };

    const { socket, session } = connection;
    socket.on(SOCKET_EVENT_NAMES.ACTION, (...args) => inTurn(() => answer(receiveAction, connection, args)));
    socket.on(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, (...args) => inTurn(() => answer(updateChannels, connection, args)));
    socket.on(SOCKET_EVENT_NAMES.DISCONNECT, () => {
      connections.remove(connection);
      inTurn(() => presence.disconnect(session.userId));
    });
    connections.add(connection);
    inTurn(() => presence.connect(session.userId));
  }

  io.use(requireSession(stores));
  io.on(SOCKET_SERVER_EVENT_NAMES.CONNECTION, (socket) =>
    serve({ socket, session: socket.data.session, channels: new Set() }),
  );

  forgetOldEmissions(stores.db);
  const cleanUpTimer = setInterval(() => forgetOldEmissions(stores.db), DAY).unref();

  return {
    publish,
    announce: (relay) => connections.deliver([relay]),
    closeSession,
    closeBanned,
    getPresence: presence.get,
    getViewerIds: presence.getViewerIds,

    async close() {
      clearInterval(cleanUpTimer);
      // Only the transports are closed: a client that is told to disconnect would not come back by itself.
      io.engine.close();
      await Promise.all(messagesInHand);
      presence.close();
    },
  };
}
