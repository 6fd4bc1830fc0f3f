import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import type { MessagePiece } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';
import { isSlowToParse } from '../../http/readBody.ts';
import { badRequest } from '../../http/refusals.ts';
import { number, type Parser, record, shortText } from '../../parsers.ts';

/** Whoever has lost the line comes back within it, and goes on where the line broke. */
const LIFETIME = 10 * MINUTE;

function bytes(value: unknown) {
  if (!Buffer.isBuffer(value)) throw badRequest('The piece holds no bytes.');
  return value;
}

const parsePiece: Parser<MessagePiece & { bytes: Buffer }> = record({
  messageId: shortText,
  start: number,
  size: number,
  bytes,
});

const unzip = promisify(gunzip);

/** Some browsers cannot pack what they send. It then begins as every action does. */
async function read(written: Buffer, maxOutputLength: number): Promise<unknown> {
  const isPlain = written.toString('latin1', 0, 1) === '{';
  const text = String(isPlain ? written : await unzip(written, { maxOutputLength }));
  if (isSlowToParse(text)) throw badRequest('The message holds too much at once.', 413);
  return JSON.parse(text);
}

type Message = { userId: string; id: string; pieces: Buffer[]; length: number; lastTime: number };

/**
 * Puts messages together that are too long to go over a weak line in one go. A whole one is kept for a while too: its
 * sender may not hear the answer, and asks again.
 */
export function createMessagePieces(maxSize: number) {
  /** That of which a piece has come last is the last. */
  let messages: Message[] = [];

  /** A person's earlier messages make room for the later ones. */
  function keep(message: Message) {
    const oldest = getCurrentTime() - LIFETIME;
    let room = maxSize - message.length;
    const others = messages.toReversed().filter((other) => {
      if (other === message || other.lastTime < oldest) return false;
      if (other.userId === message.userId) room -= other.length;
      return other.userId !== message.userId || room >= 0;
    });
    messages = [...others.reverse(), message];
  }

  return {
    /** Answers how many bytes of the message are here, or what the whole of it says. */
    async take(userId: string, payload: unknown): Promise<{ received: number } | { message: unknown }> {
      const { messageId: id, start, size, bytes } = parsePiece(payload);
      if (size > maxSize) throw badRequest('The message is too long.', 413);

      const known = messages.find((each) => each.userId === userId && each.id === id);
      const message = known ?? { userId, id, pieces: [], length: 0, lastTime: 0 };
      message.lastTime = getCurrentTime();
      // After a break, a piece may come a second time, and be cut elsewhere.
      const next = start <= message.length ? bytes.subarray(message.length - start, size - start) : [];
      if (next.length > 0) {
        message.pieces.push(Buffer.from(next));
        message.length += next.length;
      }
      keep(message);
      if (message.length < size) return { received: message.length };

      try {
        return { message: await read(Buffer.concat(message.pieces), maxSize) };
      } catch {
        messages = messages.filter((each) => each !== message);
        throw badRequest('The message cannot be read.');
      }
    },
  };
}
