import { hashString } from '#common/utils/hashString.ts';
import { MAX_PIECE_SIZE, SOCKET_EVENT_NAMES } from '#common/utils/socket/socketConstants.ts';
import type { MessagePiece, SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';

/** In characters. On a slow line, a longer message would hold up all others, and the signs of life with them. */
export const LONGEST_MESSAGE = 16_000;

const MIN_PIECE_SIZE = 4_000;
const QUICK_ANSWER = SECOND;
const SLOW_ANSWER = 3 * SECOND;

/** The next piece is as long as the line can take in a few seconds. */
function getNextSize(size: number, time: number) {
  if (time < QUICK_ANSWER) return Math.min(2 * size, MAX_PIECE_SIZE);
  return time > SLOW_ANSWER ? Math.max(size / 2, MIN_PIECE_SIZE) : size;
}

/** Older browsers cannot pack anything. */
const pack = (text: string) => {
  const bytes = new Blob([text]).stream();
  const packed = globalThis.CompressionStream ? bytes.pipeThrough(new CompressionStream('gzip')) : bytes;
  return new Response(packed).arrayBuffer();
};

type Ask = (eventName: string, payload: object) => Promise<SocketAcknowledgement | undefined>;

/**
 * Sends a long action, each piece when the one before it has arrived. Nothing that has got through is sent again:
 * with `isRepeat`, the service is asked first how much it has.
 */
export async function sendInPieces(text: string, { ask, isRepeat }: { ask: Ask; isRepeat: boolean }) {
  const bytes = new Uint8Array(await pack(text));
  const messageId = `${hashString(text).toString(36)} ${bytes.length}`;
  let pieceSize = LONGEST_MESSAGE;
  let start = 0;
  let end = isRepeat ? 0 : pieceSize;

  while (true) {
    const time = getCurrentTime();
    const piece: MessagePiece = { messageId, start, size: bytes.length, bytes: bytes.slice(start, end) };
    const answer = await ask(SOCKET_EVENT_NAMES.ACTION_PIECE, piece);
    if (answer?.received === undefined) return answer;
    if (end > start) pieceSize = getNextSize(pieceSize, getCurrentTime() - time);
    start = answer.received;
    end = start + pieceSize;
  }
}
