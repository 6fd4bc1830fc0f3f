import { compact } from 'es-toolkit';
import { useMemo } from 'react';
import { prepareInnerHits } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import { getElementId, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getShownTexts } from '../../../../components/search/contentSearch/elementContainsSearchQuery.ts';
import { getCurrentBoard, getCurrentBoardId } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { getCommentsByThread } from '../../../../element/comment/store/commentsSelector.ts';
import { currentBoardDeepChildrenSelector } from '../../../../element/selectors/currentBoardDeepChildrenSelector.ts';
import { useAppStore } from '../../../../store/storeHooks.ts';
import type { RootState } from '../../../../store/storeTypes.ts';
import { type BoardSearchRow, getLoadedBoardRow } from './boardSearchRows.ts';

const MAX_INNER_HITS = 20;

/** The window's own answer about the board in view: it is there at once, knows unsent edits and needs no service. */
function getCurrentBoardRow(state: RootState, query: string): BoardSearchRow | undefined {
  const boardId = getCurrentBoardId(state);
  if (!boardId || !query) return undefined;

  const threads = getCommentsByThread(state);
  // A board on this one is a result of its own.
  const children = currentBoardDeepChildrenSelector(state).filter((element) => !isBoard(element));
  const records = compact([getCurrentBoard(state), ...children]).flatMap((element) => {
    const [_id, elementType] = [getElementId(element), getElementType(element)];
    return _id && elementType ? { _id, elementType, content: getShownTexts(element, threads) } : [];
  });
  const innerHits = prepareInnerHits(boardId, records, query).slice(0, MAX_INNER_HITS);
  return innerHits.length > 0 ? { ...getLoadedBoardRow(state, boardId), innerHits } : undefined;
}

/** Not renewed when a result leads to another board: the rows would move under the pointer. */
export function useCurrentBoardRow(query: string) {
  const store = useAppStore();
  return useMemo(() => getCurrentBoardRow(store.getState(), query), [store, query]);
}
