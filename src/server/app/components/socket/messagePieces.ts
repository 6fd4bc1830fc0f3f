import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { maxBy, sumBy } from 'es-toolkit';
import type { MessagePiece } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';
import { isSlowToParse } from '../../http/readBody.ts';
import { badRequest } from '../../http/refusals.ts';
import { number, type Parser, record, shortText } from '../../parsers.ts';
import { createSharedTurns } from '../../turns.ts';
import { waitForTurn, workFor } from '../../workingTime.ts';

/** Whoever has lost the line comes back within it, and goes on where the line broke. */
const LIFETIME = 10 * MINUTE;

/** That are kept of one person. Each window sends one after the other. */
const MAX_MESSAGES = 20;
/** Of one message. Windows cut the largest into fewer, however weak the line. */
const MAX_PIECES = 20_000;
/** As much as this many of the largest messages is kept of all people together. Anybody can have many accounts. */
const MAX_LARGEST = 8;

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

function parse(written: Buffer): unknown {
  const text = String(written);
  if (isSlowToParse(text)) throw badRequest('The message holds too much at once.', 413);
  return JSON.parse(text);
}

/** A few bytes can unpack to the longest message, so the memory would not take those of many people at once. */
const takeTurn = createSharedTurns(2);

/** Some browsers cannot pack what they send. It then begins as every action does. */
async function unpack(userId: string, written: Buffer, maxOutputLength: number) {
  const isPlain = written.toString('latin1', 0, 1) === '{';
  return isPlain ? written : takeTurn(userId, () => unzip(written, { maxOutputLength }));
}

type Message = { userId: string; id: string; pieces: Buffer[]; length: number; lastTime: number };

/**
 * Puts messages together that are too long to go over a weak line in one go. A whole one is kept for a while too: its
 * sender may not hear the answer, and asks again.
 */
export function createMessagePieces(maxSize: number) {
  /** That of which a piece has come last is the last. */
  let messages: Message[] = [];

  /** A person's earlier messages make room for the later ones, and everybody's longest. Their senders begin anew. */
  function keep(message: Message) {
    const oldest = getCurrentTime() - LIFETIME;
    let room = maxSize - message.length;
    let places = MAX_MESSAGES - 1;
    const kept = messages.toReversed().filter((other) => {
      if (other === message || other.lastTime < oldest) return false;
      if (other.userId !== message.userId) return true;
      room -= other.length;
      places -= 1;
      return room >= 0 && places >= 0;
    });
    const others = kept.reverse();
    const isFull = sumBy(others, ({ length }) => length) + message.length > MAX_LARGEST * maxSize;
    const longest = isFull && maxBy(others, ({ length }) => length);
    messages = [...others.filter((other) => other !== longest), message];
  }

  return {
    /** Answers how many bytes of the message are here, or what the whole of it says. */
    async take(userId: string, payload: unknown): Promise<{ received: number } | { message: unknown }> {
      // People could have one message read again and again.
      await waitForTurn(userId);
      const { messageId: id, start, size, bytes } = parsePiece(payload);
      if (size > maxSize) throw badRequest('The message is too long.', 413);

      const known = messages.find((each) => each.userId === userId && each.id === id);
      const message = known ?? { userId, id, pieces: [], length: 0, lastTime: 0 };
      message.lastTime = getCurrentTime();
      // After a break, a piece may come a second time, and be cut elsewhere.
      const next = start <= message.length ? bytes.subarray(message.length - start, size - start) : [];
      if (next.length > 0) {
        if (message.pieces.length >= MAX_PIECES) throw badRequest('The message comes in too many pieces.', 413);
        message.pieces.push(Buffer.from(next));
        message.length += next.length;
      }
      keep(message);
      if (message.length < size) return { received: message.length };

      try {
        const unpacked = await unpack(userId, Buffer.concat(message.pieces), maxSize);
        return { message: workFor(userId, () => parse(unpacked)) };
      } catch {
        messages = messages.filter((each) => each !== message);
        throw badRequest('The message cannot be read.');
      }
    },
  };
}
