import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { CurrentBoardProps } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import type { ElementProps } from '../selectors/elementTraversalSelector.ts';
import { isBoardPasswordProtectedError } from './boardErrorUtils.ts';
import { getBoardResource, getCurrentBoardError } from './boardSelector.ts';

/** Whether the board asks for a password. An alias answers for the board that it links to. */
export function getPhysicalBoardHasPasswordProtectedErrorSelector(state: RootState, props: ElementProps) {
  const boardId = getLinkedElementId(props.element ?? getElementByIdSelector(state, props)) ?? props.elementId;
  return isBoardPasswordProtectedError(getBoardResource(state, boardId)?.error);
}

export const getCurrentBoardHasPasswordProtectedError = (state: RootState, props?: CurrentBoardProps) =>
  isBoardPasswordProtectedError(getCurrentBoardError(state, props));
