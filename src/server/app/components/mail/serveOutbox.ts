import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { OUTBOX_PAGE, OUTBOX_ROUTE, type OutboxResponse } from '#common/api/mailApi.ts';
import { isLoopbackHost } from '#common/utils/loopback.ts';
import type { Settings } from '../../../settings.ts';
import { notFound } from '../../http/refusals.ts';
import type { Mailer } from './mailer.ts';
import { renderOutboxPage } from './outboxPage.ts';

const FORWARDING_HEADER = /^(forwarded|via|x-real-ip|x-forwarded-.*)$/;

const OUTBOX_HEADERS = {
  'Cache-Control': 'no-store',
  'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'",
};

/** Behind a proxy every visitor would look local, and so would a foreign site whose name is pointed at this machine. */
const isFromThisMachine = ({ ip, hostname, headers }: FastifyRequest) =>
  isLoopbackHost(ip) && isLoopbackHost(hostname) && !Object.keys(headers).some((name) => FORWARDING_HEADER.test(name));

/** Whoever reads the outbox can take over any account by its reset link. */
export function serveOutbox(app: FastifyInstance, mailer: Mailer, { isOutboxOn, host }: Settings) {
  async function onRequest(request: FastifyRequest, reply: FastifyReply) {
    if (!isOutboxOn || !isLoopbackHost(host) || !isFromThisMachine(request)) throw notFound();
    // With this header, any site that is open in a browser on this machine could read the outbox.
    reply.removeHeader('Access-Control-Allow-Origin');
    reply.headers(OUTBOX_HEADERS);
  }

  app.get(`/api/${OUTBOX_ROUTE}`, { onRequest }, (): OutboxResponse => ({ mails: mailer.getSent() }));
  app.get(OUTBOX_PAGE, { onRequest }, (_request, reply) =>
    reply.type('text/html; charset=utf-8').send(renderOutboxPage(mailer.getSent())),
  );
}
