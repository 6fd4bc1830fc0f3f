import fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';
import { CUSTOM_HTTP_HEADERS, HEADERS } from '#common/utils/http/httpConstants.ts';
import type { IsOwnPage } from './ownPages.ts';
import { badRequest, notFound, toErrorAnswer } from './refusals.ts';
import { JsonText } from './route.ts';
import { endWhenLate } from './timeLimit.ts';

/** In bytes. Whoever has not shown a good token needs no more. */
export const STRANGERS_BODY_LIMIT = 64 * 1024;

const COMMON_HEADERS = {
  'Access-Control-Expose-Headers': `Date, ${CUSTOM_HTTP_HEADERS.DATA_EXPIRY}, ${CUSTOM_HTTP_HEADERS.DATA_FETCHED_TIME}`,
  'X-Content-Type-Options': 'nosniff',
};

const PREFLIGHT_HEADERS = {
  'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE, HEAD',
  'Access-Control-Allow-Headers': [
    ...Object.values(HEADERS),
    CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS,
    'x-aws-waf-token',
  ].join(', '),
  'Access-Control-Max-Age': '7200',
};

/** A large body may take seconds to parse, so it stays text until its sender has a turn. */
function leaveJsonUnparsed(app: FastifyInstance) {
  app.addContentTypeParser<string>('application/json', { parseAs: 'string' }, (_request, text, done) =>
    done(null, new JsonText(text)),
  );
}

/** Without `isOwnPage`, any page may call: rights come from tokens and signatures, never from cookies. */
export function createHttpServer(isOwnPage?: IsOwnPage) {
  function getHeaders({ headers: { origin } }: FastifyRequest) {
    if (!isOwnPage) return { ...COMMON_HEADERS, 'Access-Control-Allow-Origin': '*' };
    const access = isOwnPage(origin) && { 'Access-Control-Allow-Origin': origin };
    return { ...COMMON_HEADERS, Vary: 'Origin', ...access };
  }

  function sendError(error: unknown, request: FastifyRequest, reply: FastifyReply) {
    // A line that breaks within a request is no failure of the service.
    const isBroken = !request.raw.complete && error instanceof Error && 'code' in error && error.code === 'ECONNRESET';
    const { status, body } = toErrorAnswer(isBroken ? badRequest('The request is incomplete.') : error);
    reply.headers(getHeaders(request)).status(status).send(body);
  }

  const app = fastify({
    bodyLimit: STRANGERS_BODY_LIMIT,
    // A request carries every permission token that its client holds.
    http: { maxHeaderSize: 256 * 1024 },
    forceCloseConnections: true,
    routerOptions: { ignoreDuplicateSlashes: true, ignoreTrailingSlash: true },
    frameworkErrors: sendError,
  });

  leaveJsonUnparsed(app);
  app.addHook('onRequest', async ({ raw }) => endWhenLate(raw, STRANGERS_BODY_LIMIT));
  app.addHook('onRequest', async (request, reply) => void reply.headers(getHeaders(request)));
  app.options('*', (_request, reply) => reply.headers(PREFLIGHT_HEADERS).status(204).send());
  app.setErrorHandler(sendError);
  app.setNotFoundHandler((request, reply) => sendError(notFound(), request, reply));
  return app;
}
