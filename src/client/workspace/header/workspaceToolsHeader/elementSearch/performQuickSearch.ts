import { compact, groupBy, orderBy, pick, sumBy } from 'es-toolkit';
import { elementContainsSearchQuery } from '#client/components/search/contentSearch/elementContainsSearchQuery.ts';
import { getCurrentBoard, getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getBoardSummariesArraySelector } from '#client/element/board/summary/boardSummariesSelector.ts';
import { getCommentsByThread } from '#client/element/comment/store/commentsSelector.ts';
import { currentBoardDeepChildrenSelector } from '#client/element/selectors/currentBoardDeepChildrenSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserQuickNotesRootId, getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { getSortedViewableViewedBoardIds } from '#client/user/navigationHistory/navigationHistorySelector.ts';
import type { ElementSearchHit, LinkedBoard } from '#common/api/searchApi.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { BoardSummary } from '#common/elements/utils/boardSummaryUtils.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { isRootOfList } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { fold } from '#common/utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import { getQuickNotesMatchIds } from '../quickNotes/quickNotesSelector.ts';
import { SEARCH_RESULT_TYPE } from './elementSearchConstants.ts';

const MAX_KNOWN_BOARDS = 20;

export type ElementSearchBoardResult = LinkedBoard & {
  id: string;
  /** Empty for a board that is listed for its title or as recently viewed. */
  matchElementIds: string[];
  /** The current board is the one that was in view when the search was made. */
  resultType?: keyof typeof SEARCH_RESULT_TYPE;
};

const toResult = (id: string): ElementSearchBoardResult => ({ id, matchElementIds: [] });

/** Titles that begin with the match come first, and among equals the board viewed last. */
export function findBoardsByTitle(summaries: readonly BoardSummary[], pattern: RegExp, viewedIds: readonly string[]) {
  const ages = new Map(viewedIds.map((id, index) => [id, index]));
  const found = summaries.flatMap(({ id, title }) => {
    const start = title ? fold(title).search(pattern) : -1;
    return start < 0 ? [] : { id, place: Math.sign(start), age: ages.get(id) ?? viewedIds.length };
  });
  return orderBy(found, ['place', 'age'], ['asc']).map(({ id }) => id);
}

function findOnCurrentBoard(state: RootState, pattern: RegExp, types: readonly string[]) {
  const matches = elementContainsSearchQuery({ queryRegEx: pattern, threads: getCommentsByThread(state) });
  return compact([getCurrentBoard(state), ...currentBoardDeepChildrenSelector(state)]).flatMap((element) => {
    const id = getElementId(element) ?? '';
    const isOfType = types.length === 0 || types.includes(getElementType(element) ?? '');
    // A query of types alone asks for all such elements, with or without text.
    return isOfType && (pattern.test('') || matches(element)) ? id : [];
  });
}

function getRecentResults(state: RootState) {
  const leftOut = [getCurrentBoardId(state), getCurrentUserRootBoardId(state)];
  const boardIds = getSortedViewableViewedBoardIds(state).filter((id) => !leftOut.includes(id));
  return boardIds.slice(0, MAX_KNOWN_BOARDS).map(toResult);
}

function getTitleResults(state: RootState, pattern: RegExp) {
  const elements = getElements(state);
  return findBoardsByTitle(getBoardSummariesArraySelector(state), pattern, getSortedViewableViewedBoardIds(state))
    .filter(
      (id) => id !== getCurrentBoardId(state) && !isRootOfList(elements.get(id)) && !isElementInTrash(elements, id),
    )
    .slice(0, MAX_KNOWN_BOARDS)
    .map(toResult);
}

function getQuickNotesResults(state: RootState, phrase: string): ElementSearchBoardResult[] {
  const id = getCurrentUserQuickNotesRootId(state);
  const matchElementIds = getQuickNotesMatchIds(state, phrase);
  return id && matchElementIds.length > 0 ? [{ id, matchElementIds, resultType: SEARCH_RESULT_TYPE.QUICK_NOTES }] : [];
}

/** What the window can answer by itself: the board in view, the quick notes, then boards by title or last visit. */
export function performQuickSearch(state: RootState, query: string): ElementSearchBoardResult[] {
  if (!query) return getRecentResults(state);

  const { phrase, types } = parseElementQuery(query);
  const pattern = getQueryRegex(phrase, QueryMatchMode.PHRASE);
  const id = getCurrentBoardId(state);
  const matchElementIds = findOnCurrentBoard(state, pattern, types);
  const wantsBoards = types.length === 0 || types.includes(ElementType.BOARD_TYPE);
  return [
    ...(id && matchElementIds.length > 0
      ? [{ id, matchElementIds, resultType: SEARCH_RESULT_TYPE.CURRENT_BOARD }]
      : []),
    ...(types.length === 0 ? getQuickNotesResults(state, phrase) : []),
    ...(wantsBoards ? getTitleResults(state, pattern) : []),
  ];
}

/** The rows on show keep their places. Ten more boards follow for every hundred hits, the best first. */
export function addServiceHits(local: readonly ElementSearchBoardResult[], hits: readonly ElementSearchHit[]) {
  const hitsByBoard = groupBy(hits, ({ boardId }) => boardId);
  function withHits(result: ElementSearchBoardResult): ElementSearchBoardResult {
    const own = hitsByBoard[result.id];
    if (result.resultType || !own) return result;
    return { ...result, ...pick(own[0], ['permissionId', 'boardTitle']), matchElementIds: own.map(({ id }) => id) };
  }

  const others = Object.entries(hitsByBoard)
    .filter(([boardId]) => !local.some(({ id }) => id === boardId))
    .map(([id, boardHits]) => ({ id, score: sumBy(boardHits, ({ score }) => score) }));
  const best = orderBy(others, ['score'], ['desc']).slice(0, 10 * Math.max(1, Math.floor(hits.length / 100)));
  return [...local, ...best.map(({ id }) => toResult(id))].map(withHits);
}
