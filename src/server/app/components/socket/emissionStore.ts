import type { ElementId } from '#common/elements/elementModel.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';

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

/** Notes of which elements the sender is to be told, for the case that the answer is lost and the emission comes again. */
export const noteLeftOutOf = (db: Database, userId: string, emissionId: string, ids: ElementId[]) =>
  db.run('UPDATE emissions SET left_out = ? WHERE user_id = ? AND id = ?', JSON.stringify(ids), userId, emissionId);

export function getLeftOutOf(db: Database, userId: string, emissionId: string): ElementId[] {
  const sql = 'SELECT left_out AS leftOut FROM emissions WHERE user_id = ? AND id = ?';
  return JSON.parse(db.get<{ leftOut: string | null }>(sql, userId, emissionId)?.leftOut ?? '[]');
}

export const forgetOldEmissions = (db: Database) =>
  db.run('DELETE /* goes through all */ FROM emissions WHERE received_at < ?', Date.now() - EMISSION_LIFETIME);
