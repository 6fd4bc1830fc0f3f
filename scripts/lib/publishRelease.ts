import { createHash, type KeyObject, sign } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { getSignedText, type Release, UPDATE_FEED_FILE } from '#common/api/updateApi.ts';

/** Writes the archive and then the feed that names it. */
export function publishRelease(folder: string, version: string, archive: Buffer, privateKey: KeyObject): Release {
  const content = { version, size: archive.length, sha512: createHash('sha512').update(archive).digest('base64') };
  const release = {
    ...content,
    file: `quorvine-${version}.tar.gz`,
    releaseDate: new Date().toISOString(),
    signature: sign(null, Buffer.from(getSignedText(content)), privateKey).toString('base64'),
  };
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, release.file), archive);
  writeFileSync(join(folder, UPDATE_FEED_FILE), JSON.stringify(release, null, 2));
  return release;
}
