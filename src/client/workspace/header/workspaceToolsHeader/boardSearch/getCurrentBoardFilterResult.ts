import { compact } from 'es-toolkit';
import { getShownTexts } from '#client/components/search/contentSearch/elementContainsSearchQuery.ts';
import { getCurrentBoard, getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getCommentsByThread } from '#client/element/comment/store/commentsSelector.ts';
import { currentBoardDeepChildrenSelector } from '#client/element/selectors/currentBoardDeepChildrenSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import type { BoardSearchResult } from '#common/api/searchApi.ts';
import { prepareInnerHits } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import { getElementId, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { getLoadedBoardResult } from './boardSearchSelector.ts';

const MAX_INNER_HITS = 20;

/** The window's own answer about the board in view: it is there at once, knows unsent edits and needs no service. */
export function getCurrentBoardFilterResult(
  state: RootState,
  { phrase, types }: ReturnType<typeof parseElementQuery>,
): BoardSearchResult | undefined {
  const boardId = getCurrentBoardId(state);
  if (!boardId || !phrase) return undefined;

  const threads = getCommentsByThread(state);
  // A board on this one is a result of its own.
  const children = currentBoardDeepChildrenSelector(state).filter((element) => !isBoard(element));
  const records = compact([getCurrentBoard(state), ...children]).flatMap((element) => {
    const [_id, elementType] = [getElementId(element), getElementType(element)];
    const isAsked = types.length === 0 || types.includes(elementType ?? '');
    return _id && elementType && isAsked ? { _id, elementType, content: getShownTexts(element, threads) } : [];
  });
  const innerHits = prepareInnerHits(boardId, records, phrase).slice(0, MAX_INNER_HITS);
  return innerHits.length > 0 ? { ...getLoadedBoardResult(state, boardId), innerHits } : undefined;
}
