import { ACCESS_LOG_PAGE_SIZE, type AccessLogEntry } from '#common/api/adminApi.ts';
import { readCount, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';

function readReason({ query }: UserCall) {
  const reason = readText(query, 'reason');
  if (!reason) throw badRequest('A reason for access is required.');
  try {
    return decodeURI(reason);
  } catch {
    return reason;
  }
}

/** Staff see somebody's content only after giving a reason, which is kept. */
export function logAccess(call: UserCall, targetId: string, reason = readReason(call)) {
  call.db.run(
    'INSERT INTO staff_access_log (staff_id, target_id, reason, time) VALUES (?, ?, ?, ?)',
    ...[call.user._id, targetId, reason, Date.now()],
  );
}

/** Newest first. `before` is the id of the last entry of the page before. */
export const getAccessLog = ({ db, query }: UserCall) => ({
  entries: db.all<AccessLogEntry>(
    `SELECT /* goes through all */ rowid AS id, staff_id AS staffId, target_id AS targetId, reason, time FROM staff_access_log
     WHERE ?1 IS NULL OR rowid < ?1 ORDER BY rowid DESC LIMIT ?2`,
    ...[readCount(query, 'before') ?? null, ACCESS_LOG_PAGE_SIZE],
  ),
});
