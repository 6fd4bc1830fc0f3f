import { range } from 'es-toolkit';
import type { AiFeedbackReport } from '#common/ai/aiModerationConstants.ts';
import type { ContentReport } from '#common/api/contentReportsApi.ts';
import { objectConstructorFn as constructBoard } from '#common/boards/index.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { DAY, HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { saveAddressRule } from '#server/app/components/admin/addressRules.ts';
import { createObjectId } from '#server/app/components/ids/idSource.ts';
import { createAccount } from '#server/app/components/users/createAccount.ts';
import type { Stores } from '#server/app/serviceContext.ts';
import { addSampleNotes } from './sampleNotes.ts';

/** Fills the admin console with more than one page of each list. */
export function addSampleStaffData(stores: Stores, userId: string, boardId: string) {
  const { db, ids, experiments, sessions } = stores;
  const now = Date.now();
  experiments.save({ _id: 'roundCorners', title: 'Rounder corners on notes', archived: true });

  const ban = { reason: 'Sent spam', addedBy: 'Alex Okafor', addedAt: now };
  saveAddressRule(db, 'banned', { ...ban, ipAddress: '203.0.113.7' });
  saveAddressRule(db, 'banned', { ...ban, ipAddress: '203.0.113.8', expiresAt: now + 7 * DAY });

  for (const index of range(110))
    sessions.logActivity(userId, index % 2 ? 'LOGOUT' : 'LOGIN', null, { ip: '198.51.100.4' });

  // The notes' board was never stored, which makes them orphans.
  addSampleNotes(stores, { boardId: ids.nextElementId(), userId, count: 3 });

  for (const index of range(101)) {
    const report: AiFeedbackReport = {
      _id: createObjectId(),
      userId,
      conversationId: createObjectId(),
      title: `Ideas for the courtyard ${index + 1}`,
      text: 'None of these would work in the shade.',
      feedbackCategories: index % 4 ? ['INACCURATE_CONTENT'] : ['INCORRECT_FORMATTING', 'NO_RESPONSE'],
      status: 'Open',
      updatedAt: now - index * HOUR,
    };
    const values = [report._id, report.status, report.updatedAt, JSON.stringify(report)];
    db.run('INSERT INTO ai_feedback_reports (id, status, updated_at, record) VALUES (?, ?, ?, ?)', ...values);
  }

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
    db.run(
      'INSERT INTO content_reports (id, reported_at, record) VALUES (?, ?, ?)',
      ...[report._id, reportTimestamp, JSON.stringify(report)],
    );
  }
}

/** A board that two of the staff share, changed a while ago. The reader was told of two changes out of three. */
export function addSampleDigest(stores: Stores, writer: { userId: string; homeId: string }, readerId: string) {
  const { ids, elements, notifications } = stores;
  const { userId, homeId } = writer;
  const boardId = ids.nextElementId();
  const modifiedTime = Date.now() - 2 * HOUR;
  const acl = { [userId]: PERMISSION_VALUES.OWNER, [readerId]: PERMISSION_VALUES.FULL_ACCESS };
  elements.save({
    ...constructBoard({ content: { title: 'Support rota' }, meta: { creator: userId }, acl }),
    _id: boardId,
    location: { parentId: homeId, section: 'CANVAS', position: { x: 4, y: 4, score: 0 } },
  });
  addSampleNotes(stores, { boardId, userId, count: 3 });

  const notes = elements.getChildren(boardId);
  for (const note of notes) elements.save({ ...note, meta: { ...note.meta, modifiedTime } });
  const change = { elementType: 'CARD', message: 'CREATED', modifiedBy: userId } as const;
  notifications.save({
    _id: createObjectId(),
    type: 'BOARD_UPDATE',
    userId: readerId,
    elementId: boardId,
    actorIds: [userId],
    timestamp: modifiedTime,
    details: { elementChanges: Object.fromEntries(notes.slice(1).map(({ _id }) => [_id, change])) },
  });
}

const SAMPLE_UTMS = [
  { utm_campaign: 'spring-gardens', utm_source: 'newsletter', utm_medium: 'email' },
  { utm_campaign: 'spring-gardens', utm_source: 'garden-blog', utm_medium: 'referral' },
  { utm_campaign: 'spring-gardens', utm_source: 'poster' },
  { utm_source: 'studio-nora', utm_medium: 'video' },
];

/** People who came by a campaign, over 66 days and more of them lately. */
export function addSampleSignUps(stores: Stores, passwordHash: string) {
  for (const index of range(40)) {
    const time = Date.now() - Math.floor(65 * (index / 39) ** 2) * DAY;
    const email = `visitor${index + 1}@quorvine.example`;
    const acquisition = { utm: SAMPLE_UTMS[index % SAMPLE_UTMS.length] };
    // An account is as old as its id, and takes over that of an invitation.
    const invited = { _id: createObjectId(time), email, isInvited: true };
    const account = {
      email,
      givenName: 'Visitor',
      familyName: `${index + 1}`,
      subscribeToProductUpdates: false,
      acquisition,
    };
    stores.users.add(invited);
    createAccount(stores, account, passwordHash, invited);
  }
}
