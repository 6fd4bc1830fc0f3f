import type { SessionTokenClaims } from '#common/api/authApi.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import { createObjectId, createSecretId } from '../ids/idSource.ts';
import type { Signer } from './signer.ts';

export type Session = { sid: string; userId: string; deviceId: string | null; createdAt: number; lastSeen: number };

/** Where a request came from. */
export type Origin = { ip?: string; userAgent?: string };

type ActivityType =
  'REGISTER' | 'LOGIN' | 'LOGOUT' | 'PASSWORD_CHANGE' | 'EMAIL_CHANGE' | 'LOCK' | 'UNLOCK' | 'HAND_OVER';

const SESSION_COLUMNS = 'sid, user_id AS userId, device_id AS deviceId, created_at AS createdAt, last_seen AS lastSeen';

export function createSessionStore(db: Database, signer: Signer) {
  /** Undefined once the session has ended. */
  const get = (sid: string) => db.get<Session>(`SELECT ${SESSION_COLUMNS} FROM sessions WHERE sid = ?`, sid);

  function logActivity(
    userId: string,
    type: ActivityType,
    deviceId: string | null,
    { ip, userAgent }: Origin,
    details?: Record<string, unknown>,
  ) {
    db.run(
      `INSERT INTO account_activity (id, user_id, activity_type, timestamp, ip, user_agent, details)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
      ...[
        createObjectId(),
        userId,
        type,
        Date.now(),
        ip ?? null,
        userAgent ?? null,
        JSON.stringify({ deviceId, ...details }),
      ],
    );
  }

  const getToken = ({ userId, sid, createdAt }: Pick<Session, 'userId' | 'sid' | 'createdAt'>) =>
    signer.sign('session', { _id: userId, sid, iat: Math.floor(createdAt / 1000) } satisfies SessionTokenClaims);

  return {
    get,
    getToken,
    logActivity,

    getAllOfUser: (userId: string) =>
      db.all<Session>(`SELECT ${SESSION_COLUMNS} FROM sessions WHERE user_id = ?`, userId),

    /** Answers the new session's token. */
    start(userId: string, cause: 'REGISTER' | 'LOGIN', deviceId: string | null, origin: Origin) {
      const sid = createSecretId(24);
      const now = Date.now();
      db.transaction(() => {
        db.run(
          `INSERT INTO sessions (sid, user_id, device_id, created_at, last_seen, ip, user_agent)
           VALUES (?, ?, ?, ?, ?, ?, ?)`,
          ...[sid, userId, deviceId, now, now, origin.ip ?? null, origin.userAgent ?? null],
        );
        logActivity(userId, cause, deviceId, origin);
      });
      return getToken({ userId, sid, createdAt: now });
    },

    /** The session behind a token; undefined for a wrong token and for one whose session has ended. */
    async authenticate(token: unknown) {
      const claims = typeof token === 'string' ? await signer.verify<SessionTokenClaims>('session', token) : undefined;
      const session = claims && get(claims.sid);
      if (session && Date.now() - session.lastSeen > MINUTE) {
        db.writeIfPossible(() => db.run('UPDATE sessions SET last_seen = ? WHERE sid = ?', Date.now(), session.sid));
      }
      return session;
    },

    /** The session's sockets stay open: closing them is up to the caller. */
    end({ sid, userId, deviceId }: Session, origin: Origin = {}) {
      db.transaction(() => {
        if (db.run('DELETE FROM sessions WHERE sid = ?', sid)) logActivity(userId, 'LOGOUT', deviceId, origin);
      });
    },
  };
}
