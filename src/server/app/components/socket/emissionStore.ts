import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '../../../database/database.ts';

/** How long a client may stay away and still resend an emission without harm. */
const EMISSION_LIFETIME = 60 * DAY;

/** False when the user's emission is known already. Call it in the transaction of the change. */
export const claimEmission = (db: Database, userId: string, emissionId: string) =>
  db.run('INSERT OR IGNORE INTO emissions VALUES (?, ?, ?)', userId, emissionId, Date.now()) > 0;

export const forgetOldEmissions = (db: Database) =>
  db.run('DELETE FROM emissions WHERE received_at < ?', Date.now() - EMISSION_LIFETIME);
