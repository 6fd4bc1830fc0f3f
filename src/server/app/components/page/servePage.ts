import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join, posix } from 'node:path';
import fastifyStatic from '@fastify/static';
import { compact } from 'es-toolkit';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { createScriptPolicy, createSourcePolicy } from '#common/config/contentPolicy.ts';
import { PERMISSION_QUERY_KEY } from '#common/permissions/permissionConstants.ts';
import type { Settings } from '#server/settings.ts';
import { type Fields, readFields, readList } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { Stores } from '../../serviceContext.ts';
import { liesOnOrUnder } from '../permissions/rights.ts';
import { writeConfigScript } from './configScript.ts';
import { createFileSender } from './pageFiles.ts';
import { renderSitePage } from './sitePage.ts';

const HTML = 'text/html; charset=utf-8';

const SERVICE_PATHS = /^\/(api|media|update)(\/|$)/;
const FILE_PATHS = /\.[a-z0-9]+$/i;

type PageStores = Pick<Stores, 'elements' | 'permissions'>;

/**
 * A link to a board shows it on any site. Elsewhere a frame could have people press the application's own buttons, so an
 * address that only looks like a link does not do.
 */
function isFrameable({ elements, permissions }: PageStores, path: string, query: Fields) {
  const [, boardId = ''] = path.split('/');
  const [linkId = ''] = readList(query, PERMISSION_QUERY_KEY);
  const link = permissions.getActive(linkId);
  return path.startsWith('/preview/') || (!!link && liesOnOrUnder(elements.get, boardId, link.boardId));
}

const hash = (text: string) => createHash('sha256').update(text).digest('base64');

/** Answers every GET that no route owns: a file of the build, a page of the site, or the application. */
export async function servePage(
  app: FastifyInstance,
  { pageDir, url, filesUrl, mail, isOutboxOn }: Settings,
  { getFilesPort, pushKey, ...stores }: PageStores & { getFilesPort(): number; pushKey: string },
) {
  await app.register(fastifyStatic, { root: pageDir, serve: false });
  const sendFile = createFileSender(pageDir);

  async function sendApplication(path: string, { hostname, query }: FastifyRequest, reply: FastifyReply) {
    const built = await readFile(join(pageDir, 'index.html'), 'utf8').catch(() => {
      throw notFound('The page has not been built: start Quorvine with "npm start".');
    });
    const filesPort = getFilesPort();
    const script = writeConfigScript({
      ...{ url, filesUrl, filesPort, pushKey },
      ...{ hasMailServer: mail !== undefined, hasOutbox: isOutboxOn },
    });
    // The configuration stands ahead of the page's own script, and of the style sheet, for which a script would wait.
    const html = built.replace('<head>', () => `<head><script>${script}</script>`);
    // A policy cannot name an IPv6 address.
    const filesHost = hostname.startsWith('[') ? '*' : hostname;
    const policy = [
      createScriptPolicy(html, hash),
      createSourcePolicy(compact([`http://${filesHost}:${filesPort}`, filesUrl])),
      !isFrameable(stores, path, readFields(query)) && "frame-ancestors 'none'",
    ];
    return reply
      .type(HTML)
      .headers({ 'Cache-Control': 'no-cache', 'Content-Security-Policy': compact(policy).join('; ') })
      .send(html);
  }

  app.get<{ Params: { '*': string } }>('/*', async (request, reply) => {
    const path = posix.normalize(`/${request.params['*'].replaceAll('\\', '/')}`);
    if (SERVICE_PATHS.test(path)) throw notFound();
    if (/^\/site(\/|$)/.test(path)) return reply.type(HTML).send(renderSitePage(path.slice('/site'.length)));
    if (FILE_PATHS.test(path) && path !== '/index.html') return sendFile(path, request, reply);
    return sendApplication(path, request, reply);
  });
}
