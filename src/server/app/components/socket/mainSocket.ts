import type { Server as HttpServer, IncomingMessage } from 'node:http';
import { type DefaultEventsMap, Server } from 'socket.io';
import {
  COLLABORATION_NAMESPACE,
  DEFAULT_SOCKET_INTERVAL,
  DEFAULT_SOCKET_TIMEOUT,
  SOCKET_EVENT_NAMES,
  SOCKET_SERVER_EVENT_NAMES,
} from '#common/utils/socket/socketConstants.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { repeat } from '../../backgroundWork.ts';
import type { GetCallerAddress } from '../../http/callerAddress.ts';
import type { IsOwnPage } from '../../http/ownPages.ts';
import { MAX_SENT } from '../../http/sendingRoom.ts';
import { getSendingTime } from '../../http/timeLimit.ts';
import { lenient, listOf, optional, record, shortText, text } from '../../parsers.ts';
import type { Publisher } from '../../publisher.ts';
import type { Stores } from '../../serviceContext.ts';
import { createTurns } from '../../turns.ts';
import { waitForTurn } from '../../workingTime.ts';
import { isAddressBanned } from '../admin/addressRules.ts';
import { serveCollaboration } from '../collaboration/collaborationSocket.ts';
import { createPresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { toChannels } from './actionHandler.ts';
import { getPermissionTokens } from './applyEmission.ts';
import { type Connection, createConnections, cutOff } from './connections.ts';
import { type Acknowledge, createEmissionRounds, describeFailure } from './emissionRounds.ts';
import { forgetOldEmissions } from './emissionStore.ts';
import { requireSession } from './handshake.ts';
import { limitMessages } from './messageLimits.ts';
import { createMessagePieces } from './messagePieces.ts';

/** A client sends an edit when the one before it is answered: only a flood leaves as many messages waiting. */
const MAX_WAITING_MESSAGES = 1000;

const parseChannelsUpdate = record({
  joined: optional(listOf(lenient(shortText))),
  left: optional(listOf(text)),
});

/** Of one person. Each window has one. */
const MAX_CONNECTIONS = 200;

/** A window joins the channels of a few boards, and one for each of its user's contacts. */
const MAX_CHANNELS = 10_000;

/** Keeps channels of any name: the right is tested at each delivery, and its token may still be on its way. */
function updateChannels({ channels }: Connection, payload: unknown): SocketAcknowledgement {
  try {
    const { joined = [], left = [] } = parseChannelsUpdate(payload);
    for (const channel of left) channels.delete(channel);
    for (const channel of joined) if (channel && channels.size < MAX_CHANNELS) channels.add(channel);
    return { status: 200 };
  } catch (error) {
    return describeFailure(error);
  }
}

/** The socket over which signed-in clients send their changes and hear of everybody else's. */
export function attachMainSocket(
  httpServer: HttpServer,
  stores: Stores,
  getCallerAddress: GetCallerAddress,
  isOwnPage: IsOwnPage,
): Publisher & { close(): Promise<void> } {
  /** By the request that has opened the connection, whose own line may be gone long before. */
  const addresses = new WeakMap<IncomingMessage, string>();
  const io = new Server<DefaultEventsMap, DefaultEventsMap, DefaultEventsMap, { session: Session }>(httpServer, {
    serveClient: false,
    cors: { origin: (origin, decide) => decide(null, isOwnPage(origin)) },
    pingInterval: DEFAULT_SOCKET_INTERVAL,
    pingTimeout: DEFAULT_SOCKET_TIMEOUT,
    maxHttpBufferSize: MAX_SENT,
    httpRequestBodyTimeout: getSendingTime(MAX_SENT),
    allowRequest(request, decide) {
      const address = getCallerAddress(request);
      addresses.set(request, address);
      decide(null, !isAddressBanned(stores.db, address));
    },
  });
  limitMessages(io);
  const connections = createConnections(io, stores);
  const publish: Publisher['publish'] = (channels, action) => connections.deliver(toChannels(channels, action));
  const presence = createPresenceRegistry(publish, (id) => !!stores.users.get(id)?.settings?.enableAnonymousViewing);
  const rounds = createEmissionRounds(stores, presence, connections);
  const collaboration = serveCollaboration(io.of(COLLABORATION_NAMESPACE), stores);
  const turns = createTurns();
  const pieces = createMessagePieces(MAX_SENT);

  function closeSession(session: Session) {
    connections.closeSession(session);
    collaboration.closeSession(session);
  }

  function closeBanned() {
    for (const { conn } of [...io.sockets.sockets.values(), ...io.of(COLLABORATION_NAMESPACE).sockets.values()]) {
      if (isAddressBanned(stores.db, addresses.get(conn.request))) conn.close();
    }
  }

  function serve(connection: Connection) {
    const { socket, session } = connection;
    if (connections.countOf(session.userId) >= MAX_CONNECTIONS) return cutOff(connection);
    let isFlooding = false;

    function receive(args: unknown[], handle: (payload: unknown, acknowledge: Acknowledge) => void | Promise<void>) {
      const last = args.at(-1);
      const acknowledge: Acknowledge = (answer) => typeof last === 'function' && last(answer);
      const length = turns.take(session.userId, async () => {
        if (isFlooding) return;
        await handle(args[0], acknowledge);
        if (!stores.sessions.get(session.sid)) closeSession(session);
      });
      if (length <= MAX_WAITING_MESSAGES) return;
      isFlooding = true;
      cutOff(connection);
    }

    async function takeAction(payload: unknown, acknowledge: Acknowledge) {
      await waitForTurn(session.userId);
      await stores.permissionTokens.present(session, getPermissionTokens(payload));
      await rounds.take({ payload, connection, acknowledge });
    }

    async function takePiece(payload: unknown, acknowledge: Acknowledge) {
      const taken = await pieces.take(session.userId, payload).catch(describeFailure);
      if ('message' in taken) await takeAction(taken.message, acknowledge);
      else acknowledge(taken);
    }

    socket.on(SOCKET_EVENT_NAMES.ACTION, (...args) => receive(args, takeAction));
    socket.on(SOCKET_EVENT_NAMES.ACTION_PIECE, (...args) => receive(args, takePiece));
    socket.on(SOCKET_EVENT_NAMES.UPDATE_CHANNELS, (...args) =>
      receive(args, (payload, acknowledge) => acknowledge(updateChannels(connection, payload))),
    );
    socket.on(SOCKET_EVENT_NAMES.DISCONNECT, () => {
      connections.remove(connection);
      turns.take(session.userId, () => presence.disconnect(session));
    });
    connections.add(connection);
    turns.take(session.userId, () => presence.connect(session));

    const { action } = socket.handshake.auth;
    if (!action) return;
    const answerLate = (answer: SocketAcknowledgement) =>
      socket.emit(SOCKET_EVENT_NAMES.LATE_ANSWER, { emissionId: action.emissionId, answer });
    receive([action, answerLate], takeAction);
  }

  io.use(requireSession(stores));
  io.on(SOCKET_SERVER_EVENT_NAMES.CONNECTION, (socket) =>
    serve({ socket, session: socket.data.session, channels: new Set() }),
  );

  const stopCleanUp = repeat('Old emissions could not be removed', DAY, () => {
    forgetOldEmissions(stores.db);
    stores.editLog.forgetOld();
  });

  return {
    publish,
    announce: (relay) => connections.deliver(relay),
    closeSession,
    closeBanned,
    getPresence: presence.get,
    getViewerIds: presence.getViewerIds,

    async close() {
      stopCleanUp();
      // Only the transports are closed: a client that is told to disconnect would not come back by itself.
      io.engine.close();
      await turns.whenDone();
      presence.close();
    },
  };
}
