import { createHash } from 'node:crypto';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { getOutboxKeyPath, OUTBOX_PAGE, OUTBOX_ROUTE, type OutboxResponse } from '#common/api/mailApi.ts';
import { SECOND, YEAR } from '#common/utils/timeUtil.ts';
import type { Settings } from '#server/settings.ts';
import { readFields } from '../../http/input.ts';
import { credentialsRequired, notFound } from '../../http/refusals.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { isSameSecret } from '../sessions/isSameSecret.ts';
import { readOutboxKey } from './outboxKey.ts';
import { OUTBOX_SCRIPTS, renderLockedOutbox, renderOutboxPage } from './outboxPage.ts';

const COOKIE = 'outbox';

const OUTBOX_HEADERS = {
  'Cache-Control': 'no-store',
  'Content-Security-Policy': `default-src 'none'; style-src 'unsafe-inline'; script-src ${OUTBOX_SCRIPTS}; frame-ancestors 'none'`,
  'Referrer-Policy': 'no-referrer',
};

/** Answers the address that opens the outbox, for whoever runs the service. */
export function serveOutbox(
  app: FastifyInstance,
  { mailer, getAppOrigin }: Pick<ServiceContext, 'mailer' | 'getAppOrigin'>,
  { isOutboxOn, dataDir, mail }: Settings,
) {
  const key = readOutboxKey(dataDir);
  // Browsers send a cookie to every port of its host, where other users of this computer may listen. So it is for a path
  // that cannot be guessed.
  const openPath = `${OUTBOX_PAGE}/${createHash('sha256').update(`path ${key}`).digest('base64url')}`;

  const isKey = (text = '') => text !== '' && isSameSecret(text, key);
  const hasKey = ({ headers }: FastifyRequest) =>
    isKey(headers.authorization?.match(/^Bearer (.+)$/i)?.[1]) ||
    (headers.cookie ?? '').split('; ').some((cookie) => isKey(cookie.split(`${COOKIE}=`)[1]));

  async function onRequest(_request: FastifyRequest, reply: FastifyReply) {
    if (!isOutboxOn) throw notFound();
    reply.headers(OUTBOX_HEADERS);
  }

  /** The key moves from the address into a cookie, so that nobody reads it from the screen or passes it on. */
  function keepKey(reply: FastifyReply) {
    const security = getAppOrigin().startsWith('https:') ? '; Secure' : '';
    const cookie = `${COOKIE}=${key}; Path=${openPath}; Max-Age=${YEAR / SECOND}; HttpOnly; SameSite=Strict`;
    return reply.header('Set-Cookie', cookie + security).redirect(openPath, 303);
  }

  app.get(`/api/${OUTBOX_ROUTE}`, { onRequest }, (request): OutboxResponse => {
    if (!hasKey(request)) throw credentialsRequired('The outbox opens to its key.');
    return { mails: mailer.getSent() };
  });
  function sendPage(request: FastifyRequest, reply: FastifyReply) {
    if (isKey(String(readFields(request.query).key ?? ''))) return keepKey(reply);
    reply.type('text/html; charset=utf-8');
    return hasKey(request)
      ? reply.send(renderOutboxPage(mailer.getSent(), mail !== undefined))
      : reply.status(401).send(renderLockedOutbox());
  }
  for (const path of [OUTBOX_PAGE, `${OUTBOX_PAGE}/:place`]) app.get(path, { onRequest }, sendPage);

  return () => (isOutboxOn ? getAppOrigin() + getOutboxKeyPath(key) : undefined);
}
