import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import {
  type CurrentBoardProps,
  getCurrentBoard,
  getCurrentBoardId,
} from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import {
  getAsyncResourceEntityState,
  getAsyncResourcesTypeState,
} from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import {
  getAsyncEntityError,
  isAsyncEntityCached,
  isAsyncEntityError,
  isAsyncEntityFetched,
  isAsyncEntityFetching,
} from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { findMissingAncestorId } from './boardAncestry.ts';
import { isLastingBoardFetchError } from './boardErrorUtils.ts';

export const getBoardResource = (state: RootState, boardId: string | null | undefined) =>
  getAsyncResourceEntityState(state, AsyncResourceType.boards, boardId);

export function areBoardContentsHeld(state: RootState, boardId: string) {
  const board = getBoardResource(state, boardId);
  return isAsyncEntityFetched(board) && !isAsyncEntityCached(board);
}

const ofCurrentBoard =
  <Result>(read: (board: ReturnType<typeof getBoardResource>) => Result) =>
  (state: RootState, props?: CurrentBoardProps) =>
    read(getBoardResource(state, getCurrentBoardId(state, props)));

export const isCurrentBoardFetched = ofCurrentBoard(isAsyncEntityFetched);
export const isCurrentBoardFetching = ofCurrentBoard(isAsyncEntityFetching);
export const isCurrentBoardCached = ofCurrentBoard(isAsyncEntityCached);
export const isCurrentBoardError = ofCurrentBoard(isAsyncEntityError);
export const getCurrentBoardError = ofCurrentBoard(getAsyncEntityError);

export const isCurrentBoardRoot = (state: RootState, props?: CurrentBoardProps) =>
  isRootBoardElement(getCurrentBoard(state, props));

/** The boards that the service has delivered or refused for good: asking for them again would bring nothing new. */
export const getSettledBoardIds = createShallowSelector(
  getAsyncResourcesTypeState(AsyncResourceType.boards),
  (boards) =>
    Object.values(boards)
      .filter((board) => board.fetched || isLastingBoardFetchError(board.error))
      .map((board) => board.id),
);

/** Whether the current board and all the boards above it that the user may read are loaded. */
export function areCurrentBoardAncestorsFetched(state: RootState, props?: CurrentBoardProps) {
  const boardId = getCurrentBoardId(state, props);
  if (!boardId || !getCurrentBoard(state, props)) return false;

  const missingId = findMissingAncestorId(getElements(state), boardId);
  return !missingId || getSettledBoardIds(state).includes(missingId);
}
