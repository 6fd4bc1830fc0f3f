import { range } from 'es-toolkit';
import type { ContentReport } from '#common/api/contentReportsApi.ts';
import { DAY, MINUTE } from '#common/utils/timeUtil.ts';
import { saveAddressRule } from '#server/app/components/admin/addressRules.ts';
import { createObjectId } from '#server/app/components/ids/idSource.ts';
import type { Stores } from '#server/app/serviceContext.ts';

/** For the admin console: more than one page of each list. */
export function addSampleStaffData({ db, experiments, sessions }: Stores, userId: string, boardId: string) {
  const now = Date.now();
  experiments.save({ _id: 'roundCorners', title: 'Rounder corners on notes', archived: true });

  const ban = { reason: 'Sent spam', addedBy: 'Alex Okafor', addedAt: now };
  saveAddressRule(db, 'banned', { ...ban, ipAddress: '203.0.113.7' });
  saveAddressRule(db, 'banned', { ...ban, ipAddress: '203.0.113.8', expiresAt: now + 7 * DAY });

  for (const index of range(110))
    sessions.logActivity(userId, index % 2 ? 'LOGOUT' : 'LOGIN', null, { ip: '198.51.100.4' });

  for (const index of range(25)) {
    const reportTimestamp = now - index * MINUTE;
    const report: ContentReport = {
      _id: createObjectId(),
      boardId,
      reason: index % 3 ? 'SPAM' : 'PHISHING',
      source: 'USER',
      status: 'OPEN',
      reportTimestamp,
    };
    db.run('INSERT INTO content_reports VALUES (?, ?, ?)', report._id, reportTimestamp, JSON.stringify(report));
  }
}
