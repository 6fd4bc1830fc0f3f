import { createHash } from 'node:crypto';
import { DAY, HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import { createSecretId } from '../ids/idSource.ts';

export type CodeKind = 'RESET' | 'VERIFICATION' | 'INVITATION';

/** `email` is the address that the code was sent to, and so the one that it proves. */
type IssuedCode = { userId: string; email: string; createdAt: number };

export const RESET_CODE_LIFETIME = HOUR;

const CODE_LENGTH = 32;
const PAUSE_BETWEEN_MAILS = MINUTE;

/** An older code counts as unknown. A reset code ends sooner, and is kept this long only to be called expired. */
const KEPT_FOR: Record<CodeKind, number> = { RESET: 30 * DAY, VERIFICATION: 7 * DAY, INVITATION: 30 * DAY };

/** Codes are looked up by their hash, so the time of a look-up tells nothing about them. */
const hash = (code: string) => createHash('sha256').update(code).digest('base64url');

/** The codes in the links of mails. */
export const createCodeStore = (db: Database) => ({
  issue(kind: CodeKind, userId: string, email: string) {
    const code = createSecretId(CODE_LENGTH);
    db.run(
      'DELETE /* goes through all */ FROM account_codes WHERE kind = ? AND created_at <= ?',
      kind,
      Date.now() - KEPT_FOR[kind],
    );
    db.run(
      'INSERT INTO account_codes (hash, kind, user_id, email, created_at) VALUES (?, ?, ?, ?, ?)',
      ...[hash(code), kind, userId, email, Date.now()],
    );
    return code;
  },

  find: (kind: CodeKind, code: string) =>
    db.get<IssuedCode>(
      `SELECT user_id AS userId, email, created_at AS createdAt FROM account_codes
       WHERE hash = ? AND kind = ? AND created_at > ?`,
      ...[hash(code), kind, Date.now() - KEPT_FOR[kind]],
    ),

  isTooSoon: (kind: CodeKind, userId: string) =>
    db.get(
      'SELECT 1 FROM account_codes WHERE user_id = ? AND kind = ? AND created_at > ?',
      ...[userId, kind, Date.now() - PAUSE_BETWEEN_MAILS],
    ) !== undefined,

  revokeAll(kind: CodeKind, userId: string) {
    db.run('DELETE FROM account_codes WHERE user_id = ? AND kind = ?', userId, kind);
  },
});
