import { promisify } from 'node:util';
import { constants, gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { isLoopbackHost } from '#common/utils/loopback.ts';
import type { GetCallerAddress } from './callerAddress.ts';

const compress = promisify(gzip);

/** In characters. Less than that goes out at once anyway. */
const WORTH_COMPRESSING = 4000;

/**
 * A board takes a tenth of the time over a weak line. A window on the same machine would wait for the compression
 * longer than for the board.
 */
export const createAnswerCompressor =
  (getCallerAddress: GetCallerAddress) =>
  async ({ raw }: FastifyRequest, reply: FastifyReply, answer: unknown) => {
    const isLarge = typeof answer === 'string' && answer.length > WORTH_COMPRESSING;
    const isAccepted = raw.headers['accept-encoding']?.includes('gzip');
    if (!isLarge || !isAccepted || isLoopbackHost(getCallerAddress(raw))) return answer;
    reply.header('Content-Encoding', 'gzip');
    return compress(answer, { level: constants.Z_BEST_SPEED });
  };
