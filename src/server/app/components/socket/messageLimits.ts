import type { IncomingMessage } from 'node:http';
import type { Server, Socket } from 'socket.io';
import { MAX_PIECE_SIZE, SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { STRANGERS_BODY_LIMIT } from '../../http/httpServer.ts';
import { isSlowToParse } from '../../http/readBody.ts';
import { LARGE, MAX_SENT, takeSendingRoom } from '../../http/sendingRoom.ts';
import { endWhenLate } from '../../http/timeLimit.ts';
import { createUsage } from '../../usage.ts';

type Line = Socket['conn'];

/** Whose good token has come over a line, by the line and by the request that has opened it. */
const users = new WeakMap<Line | IncomingMessage, string>();

export function trustLine(line: Line, userId: string) {
  users.set(line, userId);
  users.set(line.request, userId);
}

/**
 * Counts what comes over a web socket, since a message is kept until it has come whole: all that a stranger sends, and
 * each large message of a user. Answers the function to be called when one has come.
 */
function limitWebSocket({ socket }: IncomingMessage, getUser: () => string | undefined) {
  let start = socket.bytesRead;
  let room: (() => void)[] = [];

  function end() {
    if (getUser()) start = socket.bytesRead;
    for (const giveBack of room) giveBack();
    room = [];
  }
  /** Gives the room back at once, or the lines beside it would find none. */
  function cutOff() {
    socket.destroy();
    end();
  }
  function test() {
    const user = getUser();
    const length = socket.bytesRead - start;
    if (!user && length > STRANGERS_BODY_LIMIT) cutOff();
    while (user && length > LARGE * (room.length + 1)) {
      const giveBack = takeSendingRoom(user, LARGE, cutOff);
      if (!giveBack) return cutOff();
      room.push(giveBack);
    }
  }
  socket.on('data', test).once('close', end);
  return end;
}

/** In ms: for how long one person's messages may be read at once. After that, it may be a fifth of the time. */
const MAX_READING_TIME = 2 * SECOND;

/** The text of a message is parsed as soon as it has come, so nobody can be made to wait with it. */
const readingTime = createUsage(0.2 * SECOND, SECOND);

/** No message begins so. It ends the line. */
const UNREADABLE = '?';

/** Messages with binary data begin with a 5. Of those, windows send only the pieces of a long action. */
const WITH_BINARY = /^5/;
const PIECE = new RegExp(`^51-\\d*\\["${SOCKET_EVENT_NAMES.ACTION_PIECE}",.{1,500}$`);

const isExpected = (data: unknown) =>
  typeof data === 'string'
    ? !WITH_BINARY.test(data) || PIECE.test(data)
    : Buffer.byteLength(data as Buffer) <= MAX_PIECE_SIZE;

/**
 * Drops the contents of what would take long to parse, so that the message gets its refusal like any malformed one. An
 * action could name the same binary data again and again, and whoever writes that out as text would fill the memory.
 */
function simplify(packet: { type: string; data?: unknown }) {
  if (packet.type !== 'message') return;
  if (!isExpected(packet.data)) packet.data = UNREADABLE;
  else if (typeof packet.data === 'string' && isSlowToParse(packet.data))
    packet.data = `${packet.data.slice(0, packet.data.search(/[[{]/))}["action"]`;
}

/** Windows send one message after the other. Without a web socket, those that have gathered come in one request. */
const MAX_PACKETS = 10_000;
const SEPARATOR = 0x1e;

function limitPackets(request: IncomingMessage) {
  let count = 0;
  request.on('data', (chunk: Buffer) => {
    for (let at = chunk.indexOf(SEPARATOR); at >= 0 && count <= MAX_PACKETS; at = chunk.indexOf(SEPARATOR, at + 1))
      count += 1;
    if (count > MAX_PACKETS) request.destroy();
  });
}

/** Whoever has not shown a good token sends only a little, and nobody sends what would hold everybody up. */
export function limitMessages({ engine }: Server) {
  /** By the line that has changed to a web socket, or by the request that has opened one. */
  const endings = new WeakMap<Line | IncomingMessage, () => void>();
  engine.on('connection', (line: Line) => {
    let start = 0;
    line.on('packet', (packet) => {
      start = performance.now();
      (endings.get(line) ?? endings.get(line.request))?.();
      if (readingTime.get(users.get(line) ?? '').amount > MAX_READING_TIME) packet.data = UNREADABLE;
      else simplify(packet);
    });
    // Comes when the message has been read.
    line.on('message', () => {
      const user = users.get(line);
      if (user) readingTime.add(user, performance.now() - start);
    });
  });
  engine.use((request: IncomingMessage, _response: unknown, next: (error?: Error) => void) => {
    const id = new URL(request.url ?? '', 'http://localhost').searchParams.get('sid') ?? '';
    // biome-ignore lint/complexity/useLiteralKeys: the line of a request is found only in this list, which is protected
    const line: Line | undefined = engine['clients'][id];
    const getUser = () => users.get(line ?? request);
    if (request.headers.upgrade) {
      endings.set(line ?? request, limitWebSocket(request, getUser));
      return next();
    }

    // Reading a waiting request to its end closes it for the engine.
    if (request.method === 'POST') limitPackets(request);
    const { 'content-length': length = 0, 'transfer-encoding': encoding } = request.headers;
    const user = getUser();
    const giveBack = user && takeSendingRoom(user, encoding ? MAX_SENT : Number(length), () => request.destroy());
    if (giveBack) request.once('close', giveBack);
    else if (user || encoding || Number(length) > STRANGERS_BODY_LIMIT)
      return next(new Error('The request is too large.'));
    else endWhenLate(request, STRANGERS_BODY_LIMIT);
    next();
  });
}
