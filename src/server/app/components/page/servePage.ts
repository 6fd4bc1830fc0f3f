import { readFile } from 'node:fs/promises';
import { join, posix } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { type ClientConfig, createClientConfig } from '#common/config/clientConfig.ts';
import type { Settings } from '../../../settings.ts';
import { notFound } from '../../http/refusals.ts';
import { createFileSender } from './pageFiles.ts';
import { renderSitePage } from './sitePage.ts';

const HTML = 'text/html; charset=utf-8';

const SERVICE_PATHS = /^\/(api|media|update)(\/|$)/;
const FILE_PATHS = /\.[a-z0-9]+$/i;
/** Other sites may show boards in a frame, but no page that takes a password. */
const UNFRAMEABLE_PATHS =
  /^\/(login|register|register-terms|app-register|forgotten-password|change-password|account|admin)(\/|$)/;

function withClientConfig(html: string, config: ClientConfig) {
  const json = JSON.stringify(config).replaceAll('<', '\\u003c');
  // The configuration stands ahead of the page's own script, and of the style sheet, for which a script would wait.
  return html.replace('<head>', () => `<head><script>window.__clientconf = ${json};</script>`);
}

/** Answers every GET that no route owns: a file of the build, a page of the site, or the application. */
export async function servePage(
  app: FastifyInstance,
  { pageDir, mail }: Settings,
  { getFilesPort, pushKey }: { getFilesPort(): number; pushKey: string },
) {
  await app.register(fastifyStatic, { root: pageDir, serve: false });
  const sendFile = createFileSender(pageDir);

  async function sendApplication(path: string, { protocol, host, hostname }: FastifyRequest, reply: FastifyReply) {
    const html = await readFile(join(pageDir, 'index.html'), 'utf8').catch(() => {
      throw notFound('The page has not been built: start Quorvine with "npm start".');
    });
    // The name under which the browser reached the service, which need not be the one that it listens at.
    const origins = { appOrigin: `${protocol}://${host}`, filesOrigin: `${protocol}://${hostname}:${getFilesPort()}` };

    if (UNFRAMEABLE_PATHS.test(path)) reply.header('X-Frame-Options', 'DENY');
    return reply
      .type(HTML)
      .header('Cache-Control', 'no-cache')
      .send(withClientConfig(html, createClientConfig({ ...origins, pushKey, hasMailServer: mail !== undefined })));
  }

  app.get<{ Params: { '*': string } }>('/*', async (request, reply) => {
    const path = posix.normalize(`/${request.params['*'].replaceAll('\\', '/')}`);
    if (SERVICE_PATHS.test(path)) throw notFound();
    if (/^\/site(\/|$)/.test(path)) return reply.type(HTML).send(renderSitePage(path.slice('/site'.length)));
    if (FILE_PATHS.test(path) && path !== '/index.html') return sendFile(path, request, reply);
    return sendApplication(path, request, reply);
  });
}
