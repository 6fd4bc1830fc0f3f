import type { IncomingMessage } from 'node:http';
import type { Server, Socket } from 'socket.io';
import { STRANGERS_BODY_LIMIT } from '../../http/httpServer.ts';
import { hasTooManyBrackets } from '../../http/readBody.ts';
import { limitTime } from '../../http/timeLimit.ts';

type Line = Socket['conn'];

/** The lines over which a good token has come, and the requests that have opened them. */
const trusted = new WeakSet<Line | IncomingMessage>();

export function trustLine(line: Line) {
  trusted.add(line);
  trusted.add(line.request);
}

/** Counts what comes over a new web socket. A message is kept until it has come whole, so a large one costs memory before. */
function limitWebSocket({ socket }: IncomingMessage, isTrusted: () => boolean) {
  const end = socket.bytesRead + STRANGERS_BODY_LIMIT;
  function test() {
    if (isTrusted()) socket.off('data', test);
    else if (socket.bytesRead > end) socket.destroy();
  }
  socket.on('data', test);
}

/** Drops the contents of what would take long to parse, so that the message gets its refusal like any malformed one. */
function simplify(packet: { type: string; data?: unknown }) {
  if (packet.type !== 'message' || typeof packet.data !== 'string' || !hasTooManyBrackets(packet.data)) return;
  packet.data = `${packet.data.slice(0, packet.data.search(/[[{]/))}["action"]`;
}

/** Whoever has not shown a good token sends no more than that, and nobody sends what would hold everybody up. */
export function limitMessages({ engine }: Server) {
  engine.on('connection', (line: Line) => line.on('packet', simplify));
  engine.use((request: IncomingMessage, _response: unknown, next: (error?: Error) => void) => {
    const id = new URL(request.url ?? '', 'http://localhost').searchParams.get('sid') ?? '';
    // biome-ignore lint/complexity/useLiteralKeys: the line of a request is found only in this list, which is protected
    const isTrusted = () => trusted.has(request) || trusted.has(engine['clients'][id] ?? request);
    if (request.headers.upgrade) {
      limitWebSocket(request, isTrusted);
    } else if (!isTrusted()) {
      const { 'content-length': length = 0, 'transfer-encoding': encoding } = request.headers;
      if (encoding || Number(length) > STRANGERS_BODY_LIMIT) return next(new Error('The request is too large.'));
      limitTime(request, STRANGERS_BODY_LIMIT);
    }
    next();
  });
}
