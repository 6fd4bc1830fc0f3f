import { createHash } from 'node:crypto';
import { DAY, HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import { createSecretId } from '../ids/idSource.ts';

export type CodeKind = 'RESET' | 'VERIFICATION' | 'INVITATION';

type IssuedCode = {
  userId: string;
  /** The address that the code was sent to, and so the one that it proves. */
  email: string;
  createdAt: number;
  /** Of an invitation: the board that its mail is about. */
  boardId: string | null;
  /** Whether somebody with another address has taken the board by it. */
  isPassedOn: number | null;
};

export const RESET_CODE_LIFETIME = HOUR;

const CODE_LENGTH = 32;
const PAUSE_BETWEEN_MAILS = MINUTE;
/** Whoever knows an address can have mails sent to it. After these, it gets one for as long as a reset link lives. */
const MAX_FREQUENT_MAILS = 10;

/** An older code counts as unknown. A reset code ends sooner, and is kept this long only to be called expired. */
const KEPT_FOR: Record<CodeKind, number> = { RESET: 30 * DAY, VERIFICATION: 7 * DAY, INVITATION: 30 * DAY };

/** Codes are looked up by their hash, so the time of a look-up tells nothing about them. */
const hash = (code: string) => createHash('sha256').update(code).digest('base64url');

/** The codes in the links of mails. */
export const createCodeStore = (db: Database) => ({
  issue(kind: CodeKind, userId: string, email: string, boardId?: string) {
    const code = createSecretId(CODE_LENGTH);
    db.run(
      'DELETE /* goes through all */ FROM account_codes WHERE kind = ? AND created_at <= ?',
      kind,
      Date.now() - KEPT_FOR[kind],
    );
    db.run(
      'INSERT INTO account_codes (hash, kind, user_id, email, created_at, board_id) VALUES (?, ?, ?, ?, ?, ?)',
      ...[hash(code), kind, userId, email, Date.now(), boardId ?? null],
    );
    return code;
  },

  find: (kind: CodeKind, code: string) =>
    db.get<IssuedCode>(
      `SELECT user_id AS userId, email, created_at AS createdAt, board_id AS boardId, is_passed_on AS isPassedOn
       FROM account_codes WHERE hash = ? AND kind = ? AND created_at > ?`,
      ...[hash(code), kind, Date.now() - KEPT_FOR[kind]],
    ),

  isTooSoon(kind: CodeKind, userId: string) {
    const latest = db.all<{ createdAt: number }>(
      `SELECT created_at AS createdAt FROM account_codes WHERE user_id = ? AND kind = ? AND created_at > ?
       ORDER BY created_at DESC LIMIT ?`,
      ...[userId, kind, Date.now() - DAY, MAX_FREQUENT_MAILS],
    );
    const pause = latest.length < MAX_FREQUENT_MAILS ? PAUSE_BETWEEN_MAILS : RESET_CODE_LIFETIME;
    return latest.some(({ createdAt }) => createdAt > Date.now() - pause);
  },

  notePassedOn(code: string) {
    db.run('UPDATE account_codes SET is_passed_on = 1 WHERE hash = ?', hash(code));
  },

  /** For an invited person whose record has gone into that of their account. */
  handOver(invitedId: string, userId: string) {
    db.run('UPDATE account_codes SET user_id = ? WHERE user_id = ?', userId, invitedId);
  },

  revokeAll(kind: CodeKind, userId: string) {
    db.run('DELETE FROM account_codes WHERE user_id = ? AND kind = ?', userId, kind);
  },

  removeAllOf(userId: string) {
    db.run('DELETE FROM account_codes WHERE user_id = ?', userId);
  },
});
