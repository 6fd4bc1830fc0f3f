import { randomBytes } from 'node:crypto';
import { OUTBOX_KEY_FILE } from '#common/api/mailApi.ts';
import { readSecretFile } from '#server/database/secretFile.ts';

/** Whoever reads the outbox can take over any account by its reset link. */
export const readOutboxKey = (dataDir: string) =>
  readSecretFile(dataDir, OUTBOX_KEY_FILE, () => randomBytes(24).toString('base64url'))
    .toString()
    .trim();
