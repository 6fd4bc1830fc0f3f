import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '../../../database/database.ts';

/** How long a client may stay away and still resend an emission without harm. */
const EMISSION_LIFETIME = 60 * DAY;

const isKnown = (db: Database, userId: string, emissionId: string) =>
  db.get('SELECT 1 FROM emissions WHERE user_id = ? AND id = ?', userId, emissionId) !== undefined;

/**
 * False when the user's emission is known already, or the whole of which it is a part. Call it in the transaction of the
 * change.
 */
export const claimEmission = (db: Database, userId: string, emissionId: string, partOf?: string) =>
  !(partOf && isKnown(db, userId, partOf)) &&
  db.run(
    'INSERT OR IGNORE INTO emissions (user_id, id, received_at) VALUES (?, ?, ?)',
    ...[userId, emissionId, Date.now()],
  ) > 0;

export const forgetOldEmissions = (db: Database) =>
  db.run('DELETE FROM emissions WHERE received_at < ?', Date.now() - EMISSION_LIFETIME);
