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

/** The part of their room that one person can fill who can only comment. */
const SHARE = 1 / 4;

/**
 * How much is the person's `?2`: what they have made or copied, drawn into last, or reacted to. `?3` is what they are
 * changing.
 */
const OWN = {
  feedback: `${KINDS.feedback.measure} AND (elements.id = ?3 OR creator = ?2 OR (last_editor = ?2 AND EXISTS (
    SELECT 1 FROM edits WHERE edits.element_id = elements.id AND user_id = ?2 AND is_work)))`,
  comments: `${KINDS.comments.measure} AND (instr(comments.record, ?2) OR (
    instr(comments.record, '"copyMark":') AND ?2 = (SELECT creator FROM element_facts WHERE element_id = thread_id)))`,
};

export const getContentKind = (elementType: ElementType): ContentKind =>
  FEEDBACK_TYPES.includes(elementType) ? 'feedback' : 'elements';

const isFull = () => new AppError({ status: 413, code: BOARD_ERROR.FULL, message: 'The board is full.' });

const MAX_HELD_BOARDS = 5000;

/**
 * Keeps count of what lies on the boards. To measure a large one takes so long that an edit of many elements must not do
 * it for each of them.
 */
export function createBoardRoom(db: Database) {
  const lengths = new Map<string, number>();
  /** How much has been added since. Whoever has this much room left need not be measured before that is used up. */
  const growths = new Map<string, number>();
  const enoughUntil = new Map<string, number>();

  function forget() {
    for (const held of [lengths, growths, enoughUntil]) held.clear();
  }
  db.onRollback(forget);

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
      if (length > KINDS[kind].max && isMore()) throw isFull();
      if (lengths.size >= MAX_HELD_BOARDS) forget();
      lengths.set(key, length);
      if (difference > 0) growths.set(key, (growths.get(key) ?? 0) + difference);
    },

    /** For people who can only comment, once their change of the element is stored. */
    requireShare(
      boardId: ElementId,
      kind: keyof typeof OWN,
      userId: string,
      elementId: ElementId,
      isMore: () => boolean,
    ) {
      const key = `${kind} ${boardId}`;
      const max = KINDS[kind].max * SHARE;
      if ((lengths.get(key) ?? measure(boardId, kind)) <= max) return;
      const growth = growths.get(key) ?? 0;
      if (growth <= (enoughUntil.get(`${key} ${userId}`) ?? -1) || !isMore()) return;
      const values = kind === 'feedback' ? [userId, elementId] : [userId];
      const own = db.get<{ length: number | null }>(OWN[kind], boardId, ...values)?.length ?? 0;
      if (own > max) throw isFull();
      enoughUntil.set(`${key} ${userId}`, growth + max - own);
    },

    /** To be called before the change is stored, too. */
    giveBack(boardId: ElementId, kind: ContentKind, length: number) {
      const key = `${kind} ${boardId}`;
      const before = lengths.get(key);
      if (before !== undefined) lengths.set(key, before - length);
    },
  };
}
