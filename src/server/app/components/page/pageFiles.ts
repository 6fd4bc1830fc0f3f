import { readFile, stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { notFound } from '../../http/refusals.ts';

const compressWithBrotli = promisify(brotliCompress);
const compressWithGzip = promisify(gzip);

const ENCODERS = {
  // A higher quality would take many times as long, and the first visitor waits for it.
  br: (content: Buffer) => compressWithBrotli(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }),
  gzip: (content: Buffer) => compressWithGzip(content, { level: 9 }),
};

/** Brotli makes files a tenth smaller. Browsers take it only over HTTPS, and from their own machine. */
const chooseEncoding = ({ headers }: FastifyRequest) =>
  (['br', 'gzip'] as const).find((encoding) => headers['accept-encoding']?.includes(encoding));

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

  async function compressAsset(file: string, encoding: keyof typeof ENCODERS) {
    const compressed = await ENCODERS[encoding](await readFile(file));
    compressedAssets.set(`${encoding} ${file}`, compressed);
    return compressed;
  }

  return async (path: string, request: FastifyRequest, reply: FastifyReply) => {
    const file = join(pageDir, path);
    const encoding = chooseEncoding(request);
    const sendCompressed = (content: Buffer) =>
      reply
        .header('Cache-Control', ASSET_LIFETIME)
        .header('Vary', 'Accept-Encoding')
        .type(COMPRESSIBLE_TYPES[extname(path)] ?? '')
        .header('Content-Encoding', encoding)
        .send(content);

    // A file that is held compressed leaves at once: after any wait, the scripts would leave only when the board that
    // is asked for beside them has been read.
    const known = compressedAssets.get(`${encoding} ${file}`);
    if (known) return sendCompressed(known);

    const stats = await stat(file).catch(() => undefined);
    if (!stats?.isFile()) throw notFound();

    // The name of an asset holds a hash of its content, so it never changes.
    const isAsset = path.startsWith('/assets/');
    reply.header('Cache-Control', isAsset ? ASSET_LIFETIME : 'no-cache');

    const type = isAsset ? COMPRESSIBLE_TYPES[extname(path)] : undefined;
    if (type) reply.header('Vary', 'Accept-Encoding');
    if (!type || !encoding) return reply.sendFile(path, { cacheControl: false });
    return sendCompressed(await compressAsset(file, encoding));
  };
}
