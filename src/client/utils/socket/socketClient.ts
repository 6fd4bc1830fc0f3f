import { noop } from 'es-toolkit';
import type { Manager, Socket } from 'socket.io-client';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { LateAnswer, SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { getPageWindow } from '../../platform/environment.ts';
import { getClientConfig } from '../getClientConfig.ts';

export type SocketClientOptions = {
  userId: string;
  getToken(): string | null | undefined;
  /** What was on its way when the line broke. It travels with the request for the next connection. */
  getUnanswered?(): object | undefined;
  onLateAnswer?(answer: LateAnswer): void;
  onConnect(): void;
  onDisconnect(reason: string): void;
  onAction(action: AppAction): void;
  onPing(): void;
  /** The service has turned the client away or closed its line. The session may have ended. */
  onRefused(): void;
};

/** A line to the service that comes back by itself after a loss, until it is closed. */
export type SocketClient = {
  emit(eventName: string, payload: object, onAnswer?: (acknowledgement?: SocketAcknowledgement) => void): void;
  /** Tries at once. */
  connect(): void;
  /** No handler is called afterwards. */
  close(): void;
};

const LOAD_RETRY_DELAY = 5 * SECOND;
/** The library gives a refused line up. The refusal may have been a passing one, as of a service that is starting. */
const REFUSAL_RETRY_DELAY = 10 * SECOND;
/** A line that closes before its handshake raises no error: only this limit leads to the next attempt. */
const CONNECT_TIMEOUT = 8 * SECOND;
/** The first attempt is cut shorter, so that the second can be through before the window tells of an outage. */
const FIRST_CONNECT_TIMEOUT = 4 * SECOND;

/**
 * Some networks let a web socket begin and then swallow it. Plain requests get through them. While the service starts
 * anew, those are refused at once: to try a web socket after each of them would take most of the time.
 */
function prepareNextAttempt(manager: Manager, { message }: Error) {
  manager.timeout(CONNECT_TIMEOUT);
  if (message !== 'timeout') return;
  const { opts } = manager;
  opts.transports = opts.transports?.toReversed();
  opts.tryAllTransports = !opts.tryAllTransports;
}

function listen(
  socket: Socket,
  { onConnect, onDisconnect, onAction, onLateAnswer = noop, onPing, onRefused }: SocketClientOptions,
) {
  function handleRefusal() {
    // A closed client has no listeners left.
    setTimeout(() => socket.hasListeners(SOCKET_EVENT_NAMES.CONNECT) && socket.connect(), REFUSAL_RETRY_DELAY);
    onRefused();
  }

  socket.on(SOCKET_EVENT_NAMES.CONNECT, onConnect);
  socket.on(SOCKET_EVENT_NAMES.DISCONNECT, (reason) => {
    onDisconnect(reason);
    if (reason === 'io server disconnect') handleRefusal();
  });
  socket.on(SOCKET_EVENT_NAMES.ACTION, onAction);
  socket.on(SOCKET_EVENT_NAMES.LATE_ANSWER, onLateAnswer);
  socket.on(SOCKET_EVENT_NAMES.CONNECT_ERROR, (error) => {
    if (socket.active) return prepareNextAttempt(socket.io, error);
    handleRefusal();
    manuallyReportError({ errorMessage: 'Socket client: Connection refused', level: ROLLBAR_LEVELS.WARNING, error });
  });
  socket.io.on('ping', onPing);
}

export function createSocketClient(options: SocketClientOptions): SocketClient {
  let socket: Socket | undefined;
  let isClosed = false;

  async function open() {
    // The socket's library is loaded late: the first drawing of a board does not need it.
    const { io } = await import('socket.io-client');
    if (isClosed) return;

    socket = io(getPageWindow() ? undefined : getClientConfig().apiRoot, {
      query: { userId: options.userId },
      auth: (send) => send({ token: options.getToken(), action: options.getUnanswered?.() }),
      transports: ['websocket', 'polling'],
      tryAllTransports: true,
      timeout: FIRST_CONNECT_TIMEOUT,
      forceNew: true,
    });
    listen(socket, options);
  }

  function keepOpening() {
    open().catch((error) => {
      manuallyReportError({ errorMessage: 'Socket client: Unable to load', error });
      if (!isClosed) setTimeout(keepOpening, LOAD_RETRY_DELAY);
    });
  }

  keepOpening();

  return {
    emit: (eventName, payload, onAnswer) => socket?.emit(eventName, payload, ...(onAnswer ? [onAnswer] : [])),
    connect: () => socket?.connect(),
    close() {
      isClosed = true;
      socket?.io.off('ping');
      socket?.removeAllListeners().disconnect();
    },
  };
}
