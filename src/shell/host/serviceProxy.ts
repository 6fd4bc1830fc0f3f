import { type IncomingMessage, request as requestHttp, type ServerResponse } from 'node:http';
import { request as requestHttps } from 'node:https';
import { pipeline } from 'node:stream';
import { omit } from 'es-toolkit';
import type { ServiceProxy } from './hostTypes.ts';

/** The referrer may hold permission tokens, and the cookie is the host's secret. */
const OWN_HEADERS = ['host', 'connection', 'cookie', 'referer'];

/** What people uploaded must neither run under the window's origin nor set its cookies. */
const GUARD_HEADERS = { 'content-security-policy': 'sandbox', 'x-content-type-options': 'nosniff' };

/** `path` is only ever a path: it cannot name another host. */
export function forward(proxy: ServiceProxy, path: string, request: IncomingMessage, response: ServerResponse) {
  const send = proxy.origin.startsWith('https:') ? requestHttps : requestHttp;
  const headers = proxy.rewriteHeaders(omit(request.headers, OWN_HEADERS));

  const upstream = send(proxy.origin, { path, method: request.method, headers }, (answer) => {
    response.writeHead(answer.statusCode ?? 502, { ...omit(answer.headers, ['set-cookie']), ...GUARD_HEADERS });
    pipeline(answer, response, () => {});
  });
  upstream.on('error', () => (response.headersSent ? response.destroy() : response.writeHead(502).end()));
  response.on('close', () => upstream.destroy());
  request.pipe(upstream);
}
