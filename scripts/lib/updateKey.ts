import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** `npm run release` puts this file into the archive. A checkout has none, and so takes no part in updates. */
export const UPDATE_KEY_FILE = 'update-key.pub';

/** The public key that this build's updates must be signed for. */
export function readUpdateKey(env: NodeJS.ProcessEnv) {
  if (env.QUORVINE_UPDATE_KEY) return readFileSync(env.QUORVINE_UPDATE_KEY, 'utf8');
  const file = join(import.meta.dirname, '../..', UPDATE_KEY_FILE);
  return existsSync(file) ? readFileSync(file, 'utf8') : undefined;
}
