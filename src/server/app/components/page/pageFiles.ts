import { readFile, stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { notFound } from '../../http/refusals.ts';

const compress = promisify(gzip);

const COMPRESSIBLE_TYPES: Partial<Record<string, string>> = {
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
};

const ASSET_LIFETIME = 'public, max-age=31536000, immutable';

/** Sends the files of the built page. `path` is normalised and begins with a slash. */
export function createFileSender(pageDir: string) {
  const compressedAssets = new Map<string, Buffer>();

  async function compressAsset(file: string) {
    const compressed = await compress(await readFile(file), { level: 9 });
    compressedAssets.set(file, compressed);
    return compressed;
  }

  return async (path: string, request: FastifyRequest, reply: FastifyReply) => {
    const file = join(pageDir, path);
    const sendCompressed = (content: Buffer) =>
      reply
        .header('Cache-Control', ASSET_LIFETIME)
        .header('Vary', 'Accept-Encoding')
        .type(COMPRESSIBLE_TYPES[extname(path)] ?? '')
        .header('Content-Encoding', 'gzip')
        .send(content);

    // A file that is held compressed leaves at once: after any wait, the scripts would leave only when the board that
    // is asked for beside them has been read.
    const known = request.headers['accept-encoding']?.includes('gzip') && compressedAssets.get(file);
    if (known) return sendCompressed(known);

    const stats = await stat(file).catch(() => undefined);
    if (!stats?.isFile()) throw notFound();

    // The name of an asset holds a hash of its content, so it never changes.
    const isAsset = path.startsWith('/assets/');
    reply.header('Cache-Control', isAsset ? ASSET_LIFETIME : 'no-cache');

    const type = isAsset ? COMPRESSIBLE_TYPES[extname(path)] : undefined;
    if (type) reply.header('Vary', 'Accept-Encoding');
    if (!type || !request.headers['accept-encoding']?.includes('gzip'))
      return reply.sendFile(path, { cacheControl: false });
    return sendCompressed(await compressAsset(file));
  };
}
