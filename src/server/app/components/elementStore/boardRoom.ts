import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { AppError } from '#common/error/AppError.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import type { Database } from '#server/database/database.ts';

/** What people may add who can only comment. */
const FEEDBACK_TYPES: ElementType[] = [ElementType.COMMENT_THREAD_TYPE, ElementType.ANNOTATION_TYPE];

const IS_FEEDBACK = `element_type IN ('${FEEDBACK_TYPES.join("', '")}')`;
const ON_BOARD = `board_id = ? AND state = 'PRESENT'`;

/** However little an element holds, a window has to lay it out. */
const LEAST_LENGTH = 1000;
export const getElementLength = (recordLength: number) => recordLength + LEAST_LENGTH;

/**
 * In bytes: how much lies on a board, and how much may. Whoever opens it loads all of that. Those who can only comment
 * have limits of their own, since what they add must not keep the others from working.
 */
const KINDS = {
  elements: {
    max: 100e6,
    measure: `SELECT sum(weight + ${LEAST_LENGTH}) AS length FROM elements JOIN element_facts ON element_id = id
              WHERE ${ON_BOARD} AND NOT ${IS_FEEDBACK}`,
  },
  feedback: {
    max: 20e6,
    measure: `SELECT sum(weight + ${LEAST_LENGTH}) AS length FROM elements JOIN element_facts ON element_id = id
              WHERE ${ON_BOARD} AND ${IS_FEEDBACK}`,
  },
  comments: {
    max: 4e6,
    measure: `SELECT sum(octet_length(comments.record)) AS length FROM elements JOIN comments ON thread_id = elements.id
              WHERE ${ON_BOARD} AND ${IS_FEEDBACK} AND NOT deleted`,
  },
};

type ContentKind = keyof typeof KINDS;

export const getContentKind = (elementType: ElementType): ContentKind =>
  FEEDBACK_TYPES.includes(elementType) ? 'feedback' : 'elements';

const MAX_HELD_BOARDS = 5000;

/**
 * Keeps count of what lies on the boards. To measure a large one takes so long that an edit of many elements must not do
 * it for each of them.
 */
export function createBoardRoom(db: Database) {
  const lengths = new Map<string, number>();
  db.onRollback(() => lengths.clear());

  const measure = (boardId: ElementId, kind: ContentKind) =>
    db.get<{ length: number | null }>(KINDS[kind].measure, boardId)?.length ?? 0;

  return {
    /**
     * To be called before the change is stored. `isMore` is asked only on a full board: there, whatever takes no more room
     * than before is still stored.
     */
    take(boardId: ElementId, kind: ContentKind, difference: number, isMore = () => difference > 0) {
      const key = `${kind} ${boardId}`;
      const length = (lengths.get(key) ?? measure(boardId, kind)) + difference;
      if (length > KINDS[kind].max && isMore())
        throw new AppError({ status: 413, code: BOARD_ERROR.FULL, message: 'The board is full.' });
      if (lengths.size >= MAX_HELD_BOARDS) lengths.clear();
      lengths.set(key, length);
    },

    /** To be called before the change is stored, too. */
    giveBack(boardId: ElementId, kind: ContentKind, length: number) {
      const key = `${kind} ${boardId}`;
      const before = lengths.get(key);
      if (before !== undefined) lengths.set(key, before - length);
    },
  };
}
