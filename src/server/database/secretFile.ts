import { chmodSync, existsSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Shuts all other users of this computer out of a file or folder, also when it was there before. */
export function keepPrivate(path: string) {
  try {
    chmodSync(path, statSync(path).isDirectory() ? 0o700 : 0o600);
  } catch (error) {
    // Some drives know no owners.
    console.warn(`Other users of this computer may be able to read ${path}:`, error);
  }
}

/** A file of the data folder that nobody else may read. It is made when it is first asked for. */
export function readSecretFile(dataDir: string, name: string, create: () => string | Uint8Array) {
  const path = join(dataDir, name);
  if (!existsSync(path)) {
    writeFileSync(`${path}.new`, create(), { mode: 0o600, flush: true });
    renameSync(`${path}.new`, path);
  }
  keepPrivate(path);
  const secret = readFileSync(path);
  if (secret.length === 0)
    throw new Error(`its file "${name}" is empty. Put it back from a copy, or delete it to have a new one made`);
  return secret;
}
