import type { ElementId } from '#common/elements/elementModel.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import type { ElementRow } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** Trashed clones included. */
export const getCloneRows = (elements: ElementStore, originalId: ElementId) =>
  elements.getRowsLinkingTo(originalId).filter(({ elementType, state }) => isClone(elementType) && state !== 'DELETED');

/** Whether neither the element nor any board above it is trashed or deleted. */
export function isInUse(elements: ElementStore, { state, boardId }: Pick<ElementRow, 'state' | 'boardId'>): boolean {
  const board = boardId ? elements.getRow(boardId) : undefined;
  return state === 'PRESENT' && (!board || isInUse(elements, board));
}

/** Whether the board or one around it is deleted, and what lies on it is about to follow. */
export function isBoardGone(elements: ElementStore, boardId: ElementId | null): boolean {
  const board = boardId ? elements.getRow(boardId) : undefined;
  return !!board && (board.state === 'DELETED' || isBoardGone(elements, board.boardId));
}

export const hasCloneInUse = (elements: ElementStore, originalId: ElementId) =>
  elements.getCloneBoards(originalId).some((place) => isInUse(elements, place));
