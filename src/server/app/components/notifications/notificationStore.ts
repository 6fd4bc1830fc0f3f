import type {
  BoardNotificationPreferences,
  BoardPreferencesEntry,
} from '#common/notifications/boardNotificationPreferenceUtils.ts';
import type { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import type { Database } from '#server/database/database.ts';

/** What goes into one mail. */
export type MailTopic = { userId: string; boardId: string; type: NotificationType };

/** In these words, an index holds just these notifications. */
const IS_SHARE = `record ->> 'type' IN ('SHARE', 'SHARE_REMINDER')`;

export function createNotificationStore(db: Database) {
  const selectAll = (condition: string, ...values: (string | number)[]) =>
    db
      .all<{ record: string }>(`SELECT record FROM notifications WHERE ${condition}`, ...values)
      .map(({ record }): Notification => JSON.parse(record));

  const select = (userId: string, condition: string, ...values: (string | number)[]) =>
    selectAll(`user_id = ? AND ${condition}`, userId, ...values);

  return {
    getByIds: (userId: string, ids: string[]) =>
      select(userId, 'id IN (SELECT value FROM json_each(?))', JSON.stringify(ids)),

    getUnviewed: (userId: string) => select(userId, 'viewed = 0'),

    getUnviewedOf: (userId: string, boardId: string) =>
      select(userId, `viewed = 0 AND record ->> 'elementId' = ?`, boardId),

    /** Newest first. */
    getBetween: (userId: string, after: number, before: number, limit: number) =>
      select(userId, 'time > ? AND time < ? ORDER BY time DESC LIMIT ?', after, before, limit),

    getLatestTime: (userId: string) =>
      db.get<{ time: number | null }>('SELECT max(time) AS time FROM notifications WHERE user_id = ?', userId)?.time ??
      0,

    /** The notifications of all users on these boards that are about one of the subjects. A board can have very many. */
    getAbout: (boardIds: string[], subjectIds: string[]) =>
      selectAll(
        `record ->> 'elementId' IN (SELECT value FROM json_each(?1)) AND (
           record ->> 'elementId' IN (SELECT value FROM json_each(?2))
           OR EXISTS (SELECT 1 FROM json_each(record, '$.details.elementChanges')
             WHERE key IN (SELECT value FROM json_each(?2)))
           OR EXISTS (SELECT 1 FROM json_each(record, '$.details.commentThreadIds') AS thread
             WHERE thread.value IN (SELECT value FROM json_each(?2))))`,
        ...[JSON.stringify(boardIds), JSON.stringify(subjectIds)],
      ),

    /** All users' shares that are the last word on their board, with no reminder or later share behind them. */
    getUnremindedShares: (before: number) =>
      selectAll(
        `/* goes through all */ time < ? AND ${IS_SHARE} AND record ->> 'type' = 'SHARE' AND NOT EXISTS (
           SELECT 1 FROM notifications AS later
           WHERE later.user_id = notifications.user_id AND later.time > notifications.time
             AND later.record ->> 'elementId' = notifications.record ->> 'elementId'
             AND later.${IS_SHARE})`,
        before,
      ),

    getReceiverIds: (after: number) =>
      db
        .all<{ id: string }>(
          'SELECT DISTINCT user_id AS id FROM notifications INDEXED BY notifications_by_time WHERE time > ?',
          after,
        )
        .map(({ id }) => id),

    removeAllOf(userId: string) {
      for (const table of ['notifications', 'board_preferences', 'push_subscriptions', 'past_digests', 'waiting_mails'])
        db.run(`DELETE FROM ${table} WHERE user_id = ?`, userId);
    },

    removeOlderThan: (time: number) => db.run('DELETE FROM notifications WHERE time < ?', time),

    save(notification: Notification) {
      const { _id, userId, timestamp, viewedTimestamp } = notification;
      db.run(
        'INSERT OR REPLACE INTO notifications (id, user_id, time, viewed, record) VALUES (?, ?, ?, ?, ?)',
        ...[_id, userId, timestamp, viewedTimestamp ? 1 : 0, JSON.stringify(notification)],
      );
    },

    /** Of what the notification speaks, the next mail about it is to tell. */
    keepForMail({ userId, elementId, type, details }: Notification) {
      for (const subjectId of Object.keys({ ...details?.elementChanges, ...details?.commentChanges }))
        db.run(
          'INSERT OR IGNORE INTO waiting_mails (user_id, board_id, type, subject_id, time) VALUES (?, ?, ?, ?, ?)',
          ...[userId, elementId, type, subjectId, Date.now()],
        );
    },

    /** Of what something has waited for a mail since this time. */
    getWaitingTopics: (time: number) =>
      db.all<MailTopic>(
        `SELECT DISTINCT user_id AS userId, board_id AS boardId, type
         FROM waiting_mails INDEXED BY waiting_mails_by_time WHERE time <= ?`,
        time,
      ),

    /** The ids of the elements and comments that are to be mailed. Each is handed out once. */
    takeForMail: ({ userId, boardId, type }: MailTopic): ReadonlySet<string> =>
      new Set(
        db
          .all<{ id: string }>(
            'DELETE FROM waiting_mails WHERE user_id = ? AND board_id = ? AND type = ? RETURNING subject_id AS id',
            ...[userId, boardId, type],
          )
          .map(({ id }) => id),
      ),

    remove: (userId: string, id: string) =>
      db.run('DELETE FROM notifications WHERE user_id = ? AND id = ?', userId, id),

    getPreferences: (userId: string): BoardPreferencesEntry[] =>
      db
        .all<{ boardId: string; record: string }>(
          'SELECT board_id AS boardId, record FROM board_preferences WHERE user_id = ?',
          userId,
        )
        .map(({ boardId, record }) => ({ boardId, preferences: JSON.parse(record) })),

    /** Those who have asked to hear of one of the boards. */
    getSubscriberIds: (boardIds: string[]) =>
      db
        .all<{ id: string }>(
          `SELECT DISTINCT user_id AS id FROM board_preferences
           WHERE board_id IN (SELECT value FROM json_each(?)) AND record ->> 'subscribed'`,
          JSON.stringify(boardIds),
        )
        .map(({ id }) => id),

    setPreferences: (userId: string, boardId: string, preferences: BoardNotificationPreferences) =>
      db.run(
        'INSERT OR REPLACE INTO board_preferences (user_id, board_id, record) VALUES (?, ?, ?)',
        ...[userId, boardId, JSON.stringify(preferences)],
      ),
  };
}
