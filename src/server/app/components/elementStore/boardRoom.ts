import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { Database } from '../../../database/database.ts';
import { badRequest } from '../../http/refusals.ts';

/** What people may add who can only comment. */
export const FEEDBACK_TYPES: ElementType[] = [ElementType.COMMENT_THREAD_TYPE, ElementType.ANNOTATION_TYPE];

const IS_FEEDBACK = `element_type IN ('${FEEDBACK_TYPES.join("', '")}')`;
const ON_BOARD = `board_id = ? AND state = 'PRESENT'`;

/**
 * In bytes: how much lies on a board, and how much may. Whoever opens it loads all of that. Those who can only comment
 * have limits of their own, since what they add must not keep the others from working.
 */
const KINDS = {
  elements: {
    max: 100e6,
    measure: `SELECT sum(octet_length(record)) AS length FROM elements WHERE ${ON_BOARD} AND NOT ${IS_FEEDBACK}`,
  },
  feedback: {
    max: 20e6,
    measure: `SELECT sum(octet_length(record)) AS length FROM elements WHERE ${ON_BOARD} AND ${IS_FEEDBACK}`,
  },
  comments: {
    max: 4e6,
    measure: `SELECT sum(octet_length(comments.record)) AS length FROM elements JOIN comments ON thread_id = elements.id
              WHERE ${ON_BOARD} AND ${IS_FEEDBACK} AND NOT deleted`,
  },
};

type ContentKind = keyof typeof KINDS;

const MAX_HELD_BOARDS = 5000;

/** Tells whether a board has room for more. It is only measured when what was free at the last time may be used up. */
export function createBoardRoom(db: Database) {
  const rooms = new Map<string, number>();
  db.onRollback(() => rooms.clear());

  function measureRoom(boardId: ElementId, kind: ContentKind) {
    const { max, measure } = KINDS[kind];
    return max - (db.get<{ length: number | null }>(measure, boardId)?.length ?? 0);
  }

  return {
    /** `isMore` is asked only on a full board: there, whatever takes no more room than before is still stored. */
    take(boardId: ElementId, kind: ContentKind, length: number, isMore: () => boolean) {
      const key = `${kind} ${boardId}`;
      let room = rooms.get(key) ?? 0;
      if (room < length) room = measureRoom(boardId, kind);
      if (room < length && isMore()) throw badRequest('The board is full.', 413);
      if (rooms.size >= MAX_HELD_BOARDS) rooms.clear();
      rooms.set(key, room - length);
    },
  };
}
