import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { MAX_RECORD_WEIGHT } from '#common/elements/recordLimits.ts';
import type { Database } from '#server/database/database.ts';
import { badRequest } from '../../http/refusals.ts';
import { createBoardRoom } from '../elementStore/boardRoom.ts';
import { getWeight } from '../elementStore/recordWeight.ts';

/** A deleted comment is kept, so that an undo brings it back with its reactions. */
export type StoredComment = { comment: CommentRecord; isDeleted: boolean };

type CommentRow = { record: string; deleted: number };

const parseRow = ({ record, deleted }: CommentRow): StoredComment => ({
  comment: JSON.parse(record),
  isDeleted: deleted === 1,
});

/** `json` is null for a comment that is deleted, too long or damaged. */
type CommentJson = { id: string; json: string | null };

export function createCommentStore(db: Database, room = createBoardRoom(db)) {
  function get(id: string) {
    const row = db.get<CommentRow>('SELECT record, deleted FROM comments WHERE id = ?', id);
    return row && parseRow(row);
  }

  function takeRoom({ _id, threadId }: CommentRecord, length: number) {
    const thread = db.get<{ boardId: string | null }>(
      `SELECT board_id AS boardId FROM elements WHERE id = ? AND state = 'PRESENT'`,
      threadId,
    );
    const before = db.get<{ length: number }>(
      'SELECT octet_length(record) AS length FROM comments WHERE id = ? AND NOT deleted',
      _id,
    );
    if (thread?.boardId) room.take(thread.boardId, 'comments', length - (before?.length ?? 0));
  }

  return {
    get,

    /** In the order of their arrival. */
    getOfThread: (threadId: string) =>
      db
        .all<CommentRow>('SELECT record, deleted FROM comments WHERE thread_id = ? ORDER BY rowid', threadId)
        .map(parseRow),

    /** As JSON text, since large boards are answered without being parsed. Nothing is read in vain. */
    getJsonOfThread: (threadId: string, maxLength: number) =>
      db.all<CommentJson>(
        `SELECT id, CASE WHEN NOT deleted AND octet_length(record) <= ?2 AND json_valid(record) THEN record END AS json
         FROM comments WHERE thread_id = ?1 ORDER BY rowid`,
        ...[threadId, maxLength],
      ),

    save({ comment, isDeleted }: StoredComment) {
      const record = JSON.stringify(comment);
      if (getWeight(record) > MAX_RECORD_WEIGHT) throw badRequest('That is too much for one comment.', 413);
      takeRoom(comment, isDeleted ? 0 : Buffer.byteLength(record));
      db.run(
        `INSERT INTO comments (id, thread_id, deleted, record)
         VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET deleted = ?3, record = ?4`,
        ...[comment._id, comment.threadId, Number(isDeleted), record],
      );
    },
  };
}

export type CommentStore = ReturnType<typeof createCommentStore>;
