/*
 * Records in the database when and how often boards are viewed, and when they are edited. Users
 * have their rows in board_history, guests theirs in guest_views by board and device. A user's
 * views and edits of a board meet in one row but set different columns, so either can come first.
 */
import type { GuestNavigationRecord } from '#common/api/sharingApi.ts';
import type { Database } from '#server/database/database.ts';

/**
 * The queries name their columns after these fields. The last view is never null here because
 * getViews leaves such rows out, while getVisits has to allow for it.
 */
type HistoryRow = {
  userId: string;
  elementId: string;
  lastView: number;
  lastEdit: number | null;
  viewCount: number;
  /** The link by which the user came. */
  permissionId: string | null;
};

/** Of each board, in the order of their last view. */
const MAX_GUEST_DEVICES = 1000;

/** Which boards each user has opened and changed. */
export const createHistoryStore = (db: Database) => ({
  recordView(userId: string, boardId: string, time: number, permissionId?: string) {
    // A view without a link keeps the link known before, thanks to coalesce; one with a link
    // replaces it.
    db.run(
      `INSERT INTO board_history (user_id, board_id, last_view, view_count, permission_id) VALUES (?1, ?2, ?3, 1, ?4)
       ON CONFLICT DO UPDATE SET last_view = ?3, view_count = view_count + 1, permission_id = coalesce(?4, permission_id)`,
      ...[userId, boardId, Math.floor(time), permissionId ?? null],
    );
  },

  recordEdit(userId: string, boardId: string, time: number) {
    // A row that begins with an edit is given no last view.
    db.run(
      `INSERT INTO board_history (user_id, board_id, last_edit)
       VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET last_edit = ?3`,
      ...[userId, boardId, Math.floor(time)],
    );
  },

  // The new view is written first, so that it counts among the newest. In SQLite a limit of -1
  // means none, and the offset spares the 1000 latest: of 1003 devices, the three seen longest ago
  // are deleted.
  recordGuestView(deviceId: string, boardId: string, time: number) {
    db.run(
      `INSERT INTO guest_views (board_id, device_id, last_view, view_count) VALUES (?1, ?2, ?3, 1)
       ON CONFLICT DO UPDATE SET last_view = ?3, view_count = view_count + 1`,
      ...[boardId, deviceId, time],
    );
    // A guest can name as many devices as there are ids.
    db.run(
      `DELETE FROM guest_views WHERE board_id = ?1 AND device_id IN (
         SELECT device_id FROM guest_views WHERE board_id = ?1 ORDER BY last_view DESC LIMIT -1 OFFSET ?2)`,
      ...[boardId, MAX_GUEST_DEVICES],
    );
  },

  getGuestViews: (boardId: string) =>
    db.all<GuestNavigationRecord>(
      `SELECT board_id AS elementId, device_id AS deviceId, last_view AS lastView, view_count AS viewCount
       FROM guest_views WHERE board_id = ?`,
      boardId,
    ),

  /** Everybody who has opened or changed the board. */
  getVisits: (boardId: string) =>
    db.all<Pick<HistoryRow, 'userId' | 'lastEdit' | 'viewCount' | 'permissionId'> & { lastView: number | null }>(
      `SELECT user_id AS userId, last_view AS lastView, last_edit AS lastEdit, view_count AS viewCount,
         permission_id AS permissionId
       FROM board_history WHERE board_id = ?`,
      boardId,
    ),

  /** Newest view first. */
  getViews: (userId: string) =>
    db.all<HistoryRow>(
      `SELECT user_id AS userId, board_id AS elementId, last_view AS lastView, last_edit AS lastEdit,
         view_count AS viewCount, permission_id AS permissionId
       FROM board_history WHERE user_id = ? AND last_view IS NOT NULL ORDER BY last_view DESC`,
      userId,
    ),

  // Rows of guests stay, as they hold no user id.
  removeAllOf: (userId: string) => db.run('DELETE FROM board_history WHERE user_id = ?', userId),
});
