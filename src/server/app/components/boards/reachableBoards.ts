import { isBoard, isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import type { ElementRow } from '../elementStore/elementStore.ts';
import { getReadableAncestors } from './ancestors.ts';
import type { ElementAnswer } from './elementAnswer.ts';

/** Every board and alias that the user's own rights lead to, without what lies in a trash. */
export function addReachableBoards(answer: ElementAnswer, userId: string) {
  const { elements } = answer;

  /** Adds the column that holds a board: without it the client could not tell on which board that one lies. */
  function addColumnOf({ id, boardId }: ElementRow) {
    const parentId = elements.get(id)?.location?.parentId;
    const column = parentId && parentId !== boardId ? elements.getRow(parentId) : undefined;
    if (column && answer.isAvailable(column)) answer.add(column);
  }

  function visit(row: ElementRow) {
    if (!isBoardLike(row.elementType) || answer.has(row.id) || !answer.isAvailable(row)) return;
    answer.add(row);
    addColumnOf(row);
    if (isBoard(row.elementType)) elements.getLeadingRowsOnBoard(row.id).forEach(visit);
  }

  for (const id of elements.getBoardIdsGrantedTo(userId)) {
    const board = answer.has(id) ? undefined : elements.getRow(id);
    if (board && [board, ...getReadableAncestors(answer, id)].every(({ state }) => state === 'PRESENT')) visit(board);
  }
}
