import type {
  BoardNotificationPreferences,
  BoardPreferencesEntry,
} from '#common/notifications/boardNotificationPreferenceUtils.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import type { Database } from '../../../database/database.ts';

export function createNotificationStore(db: Database) {
  const select = (userId: string, condition: string, ...values: (string | number)[]) =>
    db
      .all<{ record: string }>(`SELECT record FROM notifications WHERE user_id = ? AND ${condition}`, userId, ...values)
      .map(({ record }): Notification => JSON.parse(record));

  return {
    getByIds: (userId: string, ids: string[]) =>
      select(userId, 'id IN (SELECT value FROM json_each(?))', JSON.stringify(ids)),

    getUnviewed: (userId: string) => select(userId, 'viewed = 0'),

    /** Newest first. */
    getBetween: (userId: string, after: number, before: number, limit: number) =>
      select(userId, 'time > ? AND time < ? ORDER BY time DESC LIMIT ?', after, before, limit),

    save(notification: Notification) {
      const { _id, userId, timestamp, viewedTimestamp } = notification;
      db.run(
        'INSERT OR REPLACE INTO notifications VALUES (?, ?, ?, ?, ?)',
        ...[_id, userId, timestamp, viewedTimestamp ? 1 : 0, JSON.stringify(notification)],
      );
    },

    remove: (userId: string, id: string) =>
      db.run('DELETE FROM notifications WHERE user_id = ? AND id = ?', userId, id),

    getPreferences: (userId: string): BoardPreferencesEntry[] =>
      db
        .all<{ boardId: string; record: string }>(
          'SELECT board_id AS boardId, record FROM board_preferences WHERE user_id = ?',
          userId,
        )
        .map(({ boardId, record }) => ({ boardId, preferences: JSON.parse(record) })),

    setPreferences: (userId: string, boardId: string, preferences: BoardNotificationPreferences) =>
      db.run('INSERT OR REPLACE INTO board_preferences VALUES (?, ?, ?)', userId, boardId, JSON.stringify(preferences)),
  };
}
