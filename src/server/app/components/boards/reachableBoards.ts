import { isBoard, isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import type { ElementRow } from '../elementStore/elementRows.ts';
import { getReadableAncestors } from './ancestors.ts';
import type { ElementAnswer } from './elementAnswer.ts';

/** So much is read at each start. Other people may have shared any number of boards, each as full as it can be. */
const MAX_WEIGHT = 30e6;
/** Besides its record, each board takes the time of its rights. */
const LEAST_WEIGHT = 1000;

/**
 * The boards and aliases that the user's own rights lead to, without what lies in a trash: the user's own first, and of
 * those the ones that lie highest. A window loads any other when it is opened.
 */
export function addReachableBoards(answer: ElementAnswer, userId: string) {
  const { elements } = answer;
  let room = MAX_WEIGHT;

  function takeRoom({ id }: ElementRow) {
    room -= elements.getWeight(id) + LEAST_WEIGHT;
    return room >= 0;
  }

  /** Adds the column that holds a board: without it the client could not tell on which board that one lies. */
  function addColumnOf({ id, boardId }: ElementRow) {
    const parentId = elements.get(id)?.location?.parentId;
    const column = parentId && parentId !== boardId && !answer.has(parentId) ? elements.getRow(parentId) : undefined;
    if (column && takeRoom(column) && answer.isAvailable(column)) answer.add(column);
  }

  /** Answers the boards in which others may lie. */
  function add(row: ElementRow) {
    if (answer.has(row.id) || !takeRoom(row) || !answer.isAvailable(row)) return [];
    answer.add(row);
    addColumnOf(row);
    return isBoard(row.elementType) ? [row.id] : [];
  }

  const isPresent = (board: ElementRow) =>
    [board, ...getReadableAncestors(answer, board.id)].every(({ state }) => state === 'PRESENT');

  /** Adds the board and all below it, level by level. */
  function addBranch(board: ElementRow) {
    const boardIds = add(board);
    // The list grows while it is walked.
    for (const id of boardIds) {
      if (room < 0) return;
      for (const row of elements.getLeadingRowsOnBoard(id))
        if (isBoardLike(row.elementType)) boardIds.push(...add(row));
    }
  }

  for (const id of elements.getBoardIdsGrantedTo(userId)) {
    if (room < 0) return;
    if (answer.has(id)) continue;
    room -= LEAST_WEIGHT;
    const board = elements.getRow(id);
    if (board && isPresent(board)) addBranch(board);
  }
}
