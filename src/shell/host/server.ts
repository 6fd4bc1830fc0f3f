import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { createScriptPolicy, PICTURE_SOURCES } from '#common/config/contentPolicy.ts';
import { WINDOW_HOST } from '#common/config/windowHost.ts';
import type { HostSettings, ServiceProxy } from './hostTypes.ts';
import { claimPort } from './instance.ts';
import { forward } from './serviceProxy.ts';

const COOKIE_NAME = 'shell';

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.mp4': 'video/mp4',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

type Answer = { status: number; headers?: OutgoingHttpHeaders; body?: string | Buffer };

type PageServerOptions = {
  settings: HostSettings;
  pageDir: string;
  /** Gives JSON text, or nothing for an unknown channel. */
  answerSync(channel: string): Promise<string | undefined>;
  /** A second start asks for the window. Answers whether there still is one to show. */
  onActivate(): boolean;
  onError(error: unknown): void;
};

async function answerWithFile(file: string, headers: OutgoingHttpHeaders): Promise<Answer> {
  const body = await readFile(file).catch(() => undefined);
  if (!body) return { status: 404 };
  const type = CONTENT_TYPES[extname(file)] ?? 'application/octet-stream';
  return { status: 200, headers: { 'Content-Type': type, ...headers }, body };
}

const hash = (text: string) => createHash('sha256').update(text).digest('base64');

async function answerWithPage(file: string, pictureOrigins: string[]): Promise<Answer> {
  const answer = await answerWithFile(file, { 'Cache-Control': 'no-store' });
  const policy = [
    createScriptPolicy(String(answer.body), hash),
    `img-src ${PICTURE_SOURCES} ${pictureOrigins.join(' ')}`,
    "frame-ancestors 'none'",
  ];
  return { ...answer, headers: { ...answer.headers, 'Content-Security-Policy': policy.join('; ') } };
}

function hasCookie({ headers }: IncomingMessage, cookie: string) {
  const expected = Buffer.from(cookie);
  const sent = (headers.cookie ?? '').split('; ').map((text) => Buffer.from(text));
  return sent.some((bytes) => bytes.length === expected.length && timingSafeEqual(bytes, expected));
}

/** The window's own origin. All but the bare page needs the cookie, which reaches the browser through the pipe alone. */
export async function startPageServer({ settings, pageDir, answerSync, onActivate, onError }: PageServerOptions) {
  const secret = randomBytes(32).toString('hex');
  const pageRelease = Promise.withResolvers<string[]>();
  // Cookies reach every port of a host name, and people put addresses of their choice on shared boards. So the paths
  // that act for the user hold a second secret, which only the bridge gives away.
  const hostPath = `/host/${randomBytes(16).toString('hex')}`;
  const syncPath = `${hostPath}/sync/`;
  const proxyPath = `${hostPath}/service`;
  let proxy: ServiceProxy | undefined;

  /** Gives nothing when it has answered by itself. */
  async function answer(request: IncomingMessage, response: ServerResponse): Promise<Answer | undefined> {
    const { headers, method, url = '/', socket } = request;
    if (headers.host !== `${WINDOW_HOST}:${socket.localPort}`) return { status: 403 };

    // Parsing resolves every "..", and the path is never decoded.
    const { pathname } = new URL(`http://${WINDOW_HOST}${url}`);
    if (pathname === '/') {
      return answerWithPage(join(pageDir, 'index.html'), await pageRelease.promise);
    }

    const isFromOwnPage = headers['sec-fetch-site'] === 'same-origin' && hasCookie(request, `${COOKIE_NAME}=${secret}`);
    if (!isFromOwnPage) return { status: 403 };

    if (method === 'POST' && pathname.startsWith(syncPath)) {
      const body = await answerSync(pathname.slice(syncPath.length));
      return body ? { status: 200, headers: { 'Content-Type': 'application/json' }, body } : { status: 404 };
    }
    if (proxy && url.startsWith(`${proxyPath}/`)) {
      const isCode = /document|frame|script|worker|embed|object/.test(String(headers['sec-fetch-dest']));
      return isCode ? { status: 403 } : void forward(proxy, url.slice(proxyPath.length), request, response);
    }
    // The window keeps its route in the fragment, so a link with the web page's form of it would find no file.
    if (headers['sec-fetch-mode'] === 'navigate') return { status: 302, headers: { Location: `/#${url}` } };

    const hasHashedName = pathname.startsWith('/assets/');
    const caching = hasHashedName ? 'max-age=31536000, immutable' : 'no-cache';
    return answerWithFile(join(pageDir, pathname), { 'Cache-Control': caching });
  }

  const port = await claimPort(settings, onActivate, async (request, response) => {
    const answered = await answer(request, response).catch((error): Answer => {
      onError(error);
      return { status: 500 };
    });
    if (!answered) return;
    response
      .writeHead(answered.status, { 'X-Content-Type-Options': 'nosniff', ...answered.headers })
      .end(answered.body);
  });
  const origin = `http://${WINDOW_HOST}:${port}`;

  return {
    origin,
    syncPath,
    proxyService(service: ServiceProxy) {
      proxy = service;
      return proxyPath;
    },
    cookie: { name: COOKIE_NAME, value: secret, url: origin, httpOnly: true, sameSite: 'Strict' },
    /** The page is held back until its bridge is in place: the browser cannot be made to wait with its first one. */
    releasePage: (pictureOrigins: string[]) => pageRelease.resolve(pictureOrigins),
  };
}

export type PageServer = Awaited<ReturnType<typeof startPageServer>>;
