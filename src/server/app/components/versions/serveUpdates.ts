import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import { isReleaseFileName, UPDATE_FEED_FILE, UPDATE_PATH } from '#common/api/updateApi.ts';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import type { Settings } from '#server/settings.ts';
import { notFound } from '../../http/refusals.ts';

export const getFeedFolder = (dataDir: string) => join(dataDir, 'updates');

/** Hands out what lies in the feed's folder as it is: the shell trusts only the signature. */
export function serveUpdates(app: FastifyInstance, { dataDir }: Settings) {
  app.get<{ Params: { name: string } }>(`${UPDATE_PATH}/:name`, async ({ params: { name } }, reply) => {
    // Must come before the name becomes part of a path.
    if (!isReleaseFileName(name)) throw notFound();
    const isFeed = name === UPDATE_FEED_FILE;
    const file = join(getFeedFolder(dataDir), name);
    // A missing file makes this reject; as undefined it takes the same way as a folder.
    const stats = await stat(file).catch(() => undefined);
    reply.header('Cache-Control', 'no-store');

    if (!stats?.isFile()) {
      // Before any feed is put there, the running version is the answer.
      if (isFeed) return { version: APP_VERSION };
      throw notFound();
    }
    return reply
      .type(isFeed ? 'application/json' : 'application/octet-stream')
      .header('Content-Length', stats.size)
      .send(createReadStream(file));
  });
}
