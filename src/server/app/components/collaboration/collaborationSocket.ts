import type { Namespace, Socket } from 'socket.io';
import { LIVE_DRAWING_END } from '#common/drawings/liveDrawingConstants.ts';
import { isAppError } from '#common/error/AppError.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { hasPermission } from '#common/permissions/permissionUtil.ts';
import { removeCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import { SOCKET_EVENT_NAMES, SOCKET_SERVER_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, record, text } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { getPermission } from '../permissions/rights.ts';
import type { Session } from '../sessions/sessionStore.ts';
import { requireSession } from '../socket/handshake.ts';
import { LIVE_MESSAGES } from './liveMessages.ts';

type Member = {
  socket: Socket;
  session: Session;
  boardId?: string;
  /** Those who have been sent something of this member's, and so must hear when to take it away. */
  audience: Set<Member>;
};

const parseRoom = record({ channel: text });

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
  const { elements, permissionTokens, sessions, users } = stores;
  const members = new Set<Member>();

  const holds = ({ session, boardId }: Member, bits: number) =>
    boardId !== undefined &&
    sessions.get(session.sid) !== undefined &&
    hasPermission(bits, getPermission(elements, permissionTokens.getHolder(session), boardId));

  function getReceivers({ boardId, session: { userId } }: Member) {
    const onlyContacts = users.get(userId)?.settings?.enableAnonymousViewing ? users.getShareCounts(userId) : undefined;
    return [...members]
      .filter((other) => other.boardId === boardId && other.session.userId !== userId)
      .filter((other) => holds(other, ACCESS_BITS.READ) && (onlyContacts?.has(other.session.userId) ?? true));
  }

  const send = ({ session }: Member, { socket }: Member, action: Fields) =>
    socket.emit(SOCKET_EVENT_NAMES.ACTION, { ...action, userId: session.userId, remote: true });

  function relay(sender: Member, action: Fields) {
    const message = LIVE_MESSAGES.get(action.type);
    if (!message || !holds(sender, message.requiredBits)) return;

    const checked = { ...message.parse(action), type: action.type };
    for (const receiver of getReceivers(sender)) {
      sender.audience.add(receiver);
      send(sender, receiver, checked);
    }
  }

  function withdraw(sender: Member, receiver: Member) {
    if (!sender.audience.delete(receiver)) return;
    send(sender, receiver, removeCursor(sender.session));
    send(sender, receiver, { type: LIVE_DRAWING_END });
  }

  /** In both directions: a message from the old board may reach the member after it has emptied its picture. */
  function moveTo(member: Member, boardId: string | undefined) {
    if (member.boardId === boardId) return;
    for (const other of members) {
      withdraw(member, other);
      withdraw(other, member);
    }
    member.boardId = boardId;
  }

  function serve(socket: Socket) {
    const member: Member = { socket, session: socket.data.session, audience: new Set() };
    const listen = (eventName: string, handle: (payload: unknown) => void) => socket.on(eventName, guarded(handle));

    members.add(member);
    listen(SOCKET_EVENT_NAMES.ACTION, (payload) => relay(member, anyFields(payload)));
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
