import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getBoardResultLink } from '../boardSearch/boardResultLink.ts';
import { SEARCH_RESULT_TYPE } from './elementSearchConstants.ts';
import type { ElementSearchBoardResult } from './performQuickSearch.ts';

/** Quick notes open beside the board in view, so theirs stays there. */
export function getElementResultLink(state: RootState, result: ElementSearchBoardResult, phrase: string) {
  const boardId = result.resultType === SEARCH_RESULT_TYPE.QUICK_NOTES ? getCurrentBoardId(state) : result.id;
  const shownIds = result.matchElementIds.filter((id) => id !== boardId).slice(0, 1);
  return getBoardResultLink(state, boardId ?? result.id, phrase, shownIds);
}
