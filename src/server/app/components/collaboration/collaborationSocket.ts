import { memoize } from 'es-toolkit';
import type { Namespace, Socket } from 'socket.io';
import { LIVE_DRAWING_END } from '#common/drawings/liveDrawingConstants.ts';
import { isAppError } from '#common/error/AppError.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { hasPermission } from '#common/permissions/permissionUtil.ts';
import { removeCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import { SOCKET_EVENT_NAMES, SOCKET_SERVER_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, record, shortText } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { getPermission } from '../permissions/rights.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { requireSession } from '../socket/handshake.ts';
import { createRightsView } from '../socket/receiver.ts';
import { writeTogether } from '../socket/writeTogether.ts';
import { LIVE_MESSAGES } from './liveMessages.ts';

type Member = {
  socket: Socket;
  session: Session;
  boardId?: string;
  /** What is still to be passed on. */
  waiting: { action: Fields; requiredBits: number }[];
  /** Those who have been sent something of this member's, and so must hear when to take it away. */
  audience: Set<Member>;
};

const parseRoom = record({ channel: shortText });

/** In ms. The cursors of a crowd move all the time, so what comes within this time is passed on in one write. */
const RELAY_INTERVAL = 16;
/** A window sends only a few messages in one interval. */
const MAX_WAITING_MESSAGES = 50;
/** In characters. Everybody waits while a message is written to all who see it. */
const MAX_MESSAGE_LENGTH = 1e6;

/** Nothing is acknowledged here, so a malformed message is only dropped. */
const guarded = (handle: (payload: unknown) => void) => (payload: unknown) => {
  try {
    handle(payload);
  } catch (error) {
    if (!isAppError(error)) console.error('A live message failed:', error);
  }
};

/** Passes cursors and strokes between the people on one board. Nothing is stored, and rights count for each message. */
export function serveCollaboration(namespace: Namespace, stores: Stores) {
  const members = new Set<Member>();
  let relayTimer: NodeJS.Timeout | undefined;

  /** Everybody's rights as they are now. */
  function readRights() {
    const view = createRightsView(stores);
    const getPermissionOf = memoize(({ session, boardId }: Member) => {
      if (boardId === undefined || !stores.sessions.get(session.sid)) return 0;
      return getPermission(view.elements, view.permissionTokens.getHolder(session), boardId);
    });
    const hasRight = (member: Member, bits: number) => hasPermission(bits, getPermissionOf(member));

    function getReceivers({ boardId, session: { userId } }: Member) {
      const isAnonymous = stores.users.get(userId)?.settings?.enableAnonymousViewing;
      const onlyContacts = isAnonymous ? view.getContacts(userId) : undefined;
      return [...members]
        .filter((other) => other.boardId === boardId && other.session.userId !== userId)
        .filter((other) => hasRight(other, ACCESS_BITS.READ) && (onlyContacts?.has(other.session.userId) ?? true));
    }
    return { hasRight, getReceivers: memoize(getReceivers) };
  }

  function send({ session }: Member, receivers: readonly Member[], action: Fields) {
    if (receivers.length === 0) return;
    const socketIds = receivers.map(({ socket }) => socket.id);
    namespace.to(socketIds).emit(SOCKET_EVENT_NAMES.ACTION, { ...action, userId: session.userId, remote: true });
  }

  function relayWaiting() {
    clearTimeout(relayTimer);
    relayTimer = undefined;
    const senders = [...members].filter(({ waiting }) => waiting.length > 0);
    if (senders.length === 0) return;

    const { hasRight, getReceivers } = readRights();
    const lines = [...members].map(({ socket }) => socket.conn);
    writeTogether(lines, () => {
      for (const sender of senders) {
        for (const { action, requiredBits } of sender.waiting.splice(0)) {
          if (!hasRight(sender, requiredBits)) continue;
          const receivers = getReceivers(sender);
          for (const receiver of receivers) sender.audience.add(receiver);
          send(sender, receivers, action);
        }
      }
    });
  }

  function receive({ waiting }: Member, { type, ...fields }: Fields) {
    const message = LIVE_MESSAGES.get(type);
    if (!message || waiting.length >= MAX_WAITING_MESSAGES) return;
    if (JSON.stringify(fields).length > MAX_MESSAGE_LENGTH) return;
    waiting.push({ action: { ...message.parse(fields), type }, requiredBits: message.requiredBits });
    relayTimer ??= setTimeout(guarded(relayWaiting), RELAY_INTERVAL);
  }

  function withdraw(sender: Member, receiver: Member) {
    if (!sender.audience.delete(receiver)) return;
    send(sender, [receiver], removeCursor(sender.session));
    send(sender, [receiver], { type: LIVE_DRAWING_END });
  }

  /**
   * Clears the pictures of both sides: a message from the old board may arrive after the member has emptied its own.
   */
  function moveTo(member: Member, boardId: string | undefined) {
    if (member.boardId === boardId) return;
    relayWaiting();
    for (const other of members) {
      withdraw(member, other);
      withdraw(other, member);
    }
    member.boardId = boardId;
  }

  function serve(socket: Socket) {
    const member: Member = { socket, session: socket.data.session, waiting: [], audience: new Set() };
    const listen = (eventName: string, handle: (payload: unknown) => void) => socket.on(eventName, guarded(handle));

    members.add(member);
    listen(SOCKET_EVENT_NAMES.ACTION, (payload) => receive(member, anyFields(payload)));
    listen(SOCKET_EVENT_NAMES.JOIN_ROOM, (payload) => moveTo(member, parseRoom(payload).channel));
    listen(SOCKET_EVENT_NAMES.LEAVE_ROOM, (payload) => {
      if (parseRoom(payload).channel === member.boardId) moveTo(member, undefined);
    });
    listen(SOCKET_EVENT_NAMES.DISCONNECT, () => {
      moveTo(member, undefined);
      members.delete(member);
    });
  }

  namespace.use(requireSession(stores)).on(SOCKET_SERVER_EVENT_NAMES.CONNECTION, serve);

  return {
    closeSession({ sid }: Session) {
      for (const { session, socket } of members) if (session.sid === sid) socket.disconnect(true);
    },
  };
}
