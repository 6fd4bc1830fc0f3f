import { randomBytes } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { OUTBOX_KEY_FILE } from '#common/api/mailApi.ts';
import { readSecretFile } from '#server/database/secretFile.ts';

const KEY_BYTES = 32;
/** Earlier keys lie in cookies that browsers send to every port of the host. */
const EXPOSED_KEY = /^[\w-]{32}$/;

/** Whoever reads the outbox can take over any account by its reset link. */
export function readOutboxKey(dataDir: string): string {
  const createKey = () => randomBytes(KEY_BYTES).toString('base64url');
  const key = readSecretFile(dataDir, OUTBOX_KEY_FILE, createKey).toString().trim();
  if (!EXPOSED_KEY.test(key)) return key;
  rmSync(join(dataDir, OUTBOX_KEY_FILE));
  return readOutboxKey(dataDir);
}
