import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { COMMENTS_ADD, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import { AppError } from '#common/error/AppError.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { INSUFFICIENT_STORAGE } from '#common/utils/socket/socketConstants.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import { type Fields, readFields } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';

/** In bytes, for one person and day: five boards that are full. Nobody comes near it by hand. */
export const MAX_ADDED = 500e6;

const ADDING_TYPES: unknown[] = [
  ...[ELEMENT_CREATE, ELEMENT_UPDATE, ELEMENT_DIFF_UPDATE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_SET_TYPE],
  ...[ELEMENT_CONVERT_TO_CLONE, ELEMENT_CONVERT_TO_CLONE_REVERT, ELEMENTS_RESET_SCORES],
  ...[COMMENTS_ADD, COMMENTS_UPDATE],
];

const listFields = (value: unknown) => (Array.isArray(value) ? value.map(readFields) : []);

/** Throwing away always works. Each other edit leaves something behind, if only what an undo needs. */
function isAdding({ type, payload, moves }: Fields): boolean {
  if (type === BATCH_ACTION_TYPE) return listFields(payload).some(isAdding);
  if (type === ELEMENT_MOVE_MULTI)
    return listFields(moves).some(({ location }) => readFields(location).section !== 'TRASH');
  return ADDING_TYPES.includes(type);
}

const getDay = () => Math.floor(Date.now() / DAY);

const isFull = (db: Database, userId: string) =>
  !!db.get('SELECT 1 FROM added_lengths WHERE user_id = ? AND day = ? AND length > ?', userId, getDay(), MAX_ADDED);

export function requireRoomForCopies(db: Database, userId: string) {
  if (isFull(db, userId)) throw badRequest('You have copied too much today.', 413);
}

export function requireRoomForConversation(db: Database, userId: string) {
  if (isFull(db, userId)) throw badRequest('You have written too much today. Please try again tomorrow.', 413);
}

/** Refuses an edit so that it waits in its window, as on a full disk. */
export function requireRoomToday(db: Database, userId: string, action: Fields) {
  if (!isAdding(action) || !isFull(db, userId)) return;
  const message = 'You have added too much today.';
  throw new AppError({ status: INSUFFICIENT_STORAGE, code: BOARD_ERROR.GENERIC_ERROR, message });
}

export const forgetAdded = (db: Database, userId: string) =>
  db.run('DELETE FROM added_lengths WHERE user_id = ?', userId);

const getUsedPages = (db: Database) =>
  db.get<{ count: number }>('SELECT page_count - freelist_count AS count FROM pragma_page_count, pragma_freelist_count')
    ?.count ?? 0;

const getPageSize = (db: Database) =>
  db.get<{ size: number }>('SELECT page_size AS size FROM pragma_page_size')?.size ?? 0;

/**
 * Counts by how much the database grows, wherever that lies: on boards, in trashes, or among what is kept for undos. To be
 * called within the transaction that does the work.
 */
export function countAdded<Result>(db: Database, userId: string, work: () => Result) {
  const before = getUsedPages(db);
  const result = work();
  const pages = getUsedPages(db) - before;
  if (pages > 0)
    db.run(
      `INSERT INTO added_lengths (user_id, day, length) VALUES (?1, ?2, ?3)
       ON CONFLICT DO UPDATE SET day = ?2, length = iif(day = ?2, length, 0) + ?3`,
      ...[userId, getDay(), pages * getPageSize(db)],
    );
  return result;
}
