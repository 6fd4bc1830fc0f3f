import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import type { Database } from '../../../database/database.ts';
import { badRequest } from '../../http/refusals.ts';
import { MAX_RECORD_LENGTH } from '../elementStore/elementStore.ts';

/** A deleted comment is kept, so that an undo brings it back with its reactions. */
export type StoredComment = { comment: CommentRecord; isDeleted: boolean };

type CommentRow = { record: string; deleted: number };

const parseRow = ({ record, deleted }: CommentRow): StoredComment => ({
  comment: JSON.parse(record),
  isDeleted: deleted === 1,
});

export const createCommentStore = (db: Database) => ({
  get(id: string) {
    const row = db.get<CommentRow>('SELECT record, deleted FROM comments WHERE id = ?', id);
    return row && parseRow(row);
  },

  /** In the order of their arrival. */
  getOfThread: (threadId: string) =>
    db
      .all<CommentRow>('SELECT record, deleted FROM comments WHERE thread_id = ? ORDER BY rowid', threadId)
      .map(parseRow),

  save({ comment, isDeleted }: StoredComment) {
    const record = JSON.stringify(comment);
    if (record.length > MAX_RECORD_LENGTH) throw badRequest('That is too much for one comment.', 413);
    db.run(
      `INSERT INTO comments (id, thread_id, deleted, record)
       VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET deleted = ?3, record = ?4`,
      ...[comment._id, comment.threadId, Number(isDeleted), record],
    );
  },
});

export type CommentStore = ReturnType<typeof createCommentStore>;
