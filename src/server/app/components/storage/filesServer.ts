import { join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyRequest } from 'fastify';
import { STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import type { GetCallerAddress } from '../../http/callerAddress.ts';
import { createHttpServer } from '../../http/httpServer.ts';
import { readFields, readText } from '../../http/input.ts';
import { badRequest, forbidden, notFound } from '../../http/refusals.ts';
import { endWhenLate } from '../../http/timeLimit.ts';
import type { Stores } from '../../serviceContext.ts';
import { turnAwayBannedAddresses } from '../admin/addressRules.ts';
import { EXPORTS_PATH } from '../exports/exportFiles.ts';
import { isHeavyFile } from '../media/heavyFiles.ts';
import { readCharset } from './readCharset.ts';
import { getServingHeaders, TEXT } from './servingHeaders.ts';

type FileAddress = { Params: { id: string; '*': string } };

const FILE_URL = `${STORAGE_PATH}/:id/*`;

const FILE_HEADERS = {
  'Access-Control-Expose-Headers': 'Content-Length, Content-Type, Last-Modified',
  'Cache-Control': 'private, max-age=31536000, immutable',
};

/** What the browser kept of a download, it would also show as a picture. */
const HEAVY_HEADERS = { 'Content-Disposition': 'attachment', 'Cache-Control': 'no-store' };

/** Browsers say so whenever they load a picture, and only then. */
const isPictureWanted = ({ headers }: FastifyRequest) => !!headers.accept?.startsWith('image/');

const EXPORT_HEADERS = {
  'Content-Type': 'application/octet-stream',
  'Content-Disposition': 'attachment',
  'Cache-Control': 'no-store',
};

/** The server of the files' origin. What people upload never shares an origin with the page, which holds their tokens. */
export async function createFilesServer(
  { db, storage, uploadRoom, uploadTickets, exportFiles }: Stores,
  getCallerAddress: GetCallerAddress,
) {
  const app = createHttpServer();
  turnAwayBannedAddresses(app, db, getCallerAddress);
  await app.register(fastifyStatic, { root: storage.folder, serve: false, contentType: false, cacheControl: false });
  app.removeAllContentTypeParsers();
  app.addContentTypeParser('*', (_request, _body, done) => done(null));

  app.get<FileAddress>(FILE_URL, async (request, reply) => {
    const { params } = request;
    const file = storage.get(params.id);
    if (!file) throw notFound();
    const isHeavy = await isHeavyFile(storage, file);
    if (isHeavy && isPictureWanted(request)) throw badRequest('This picture can only be downloaded.', 406);
    const headers = getServingHeaders(file.contentType, params['*']);
    if (headers['Content-Type'] === TEXT)
      headers['Content-Type'] += `; charset=${await readCharset(join(storage.folder, file.id))}`;
    return reply.headers({ ...FILE_HEADERS, ...headers, ...(isHeavy && HEAVY_HEADERS) }).sendFile(file.id);
  });

  app.get<FileAddress>(`${EXPORTS_PATH}/:id/*`, ({ params }, reply) => {
    if (!exportFiles.has(params.id)) throw notFound('This export has expired.');
    return reply.headers(EXPORT_HEADERS).sendFile(params.id, exportFiles.folder);
  });

  app.put<FileAddress>(FILE_URL, {
    // The ticket gives the type. The header may be empty, which would be refused.
    onRequest: async ({ raw }) => void delete raw.headers['content-type'],
    async handler({ params, query, raw }) {
      const file = await uploadTickets.read(readText(readFields(query), 'signature') ?? '');
      if (file?.id !== params.id) throw forbidden('This upload address is wrong or has expired.');
      endWhenLate(raw, file.size);
      // The request is left open when the file is refused midway, so that the refusal can be sent. The rest of it is
      // dropped: the next upload over the same connection would wait behind it for ever.
      await uploadRoom
        .require(file.size)
        .then(() => storage.write(file, raw.iterator({ destroyOnReturn: false }), () => raw.destroy()))
        .finally(() => raw.resume());
      // Nobody knows the address before this is answered, so no window has to wait for it.
      await isHeavyFile(storage, file);
      return {};
    },
  });

  return app;
}
