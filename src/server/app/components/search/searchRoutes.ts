import { clamp, memoize, orderBy } from 'es-toolkit';
import {
  BOARD_SEARCH_ROUTE,
  type BoardSearchResponse,
  type BoardSearchResult,
  ELEMENT_SEARCH_ROUTE,
  type ElementSearchResponse,
} from '#common/api/searchApi.ts';
import { RootBoardType } from '#common/boards/boardConstants.ts';
import { prepareInnerHits } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getRootBoardType, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { parseElementQuery, toPhrase } from '#common/search/tokenizeQuery.ts';
import { readNumber, readText } from '../../http/input.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { getReadableAncestors } from '../boards/ancestors.ts';
import { createElementAnswer, type ElementAnswer } from '../boards/elementAnswer.ts';
import { parseElement } from '../elementStore/elementStore.ts';
import { catchUpIndex, findMatches, getIndexedTexts, type Match } from './searchIndex.ts';

const PAGE_SIZE = 20;
const MAX_PAGE_SIZE = 100;
const MAX_ELEMENT_HITS = 500;
const MAX_INNER_HITS = 20;
const TITLE_SCORE = 5;

const getScore = ({ elementType }: Match) => (isBoard(elementType) ? TITLE_SCORE : 1);

/** By the user's own rights: a result is opened without the link that the request may carry. */
const createOwnAnswer = ({ elements, user }: UserCall) => createElementAnswer(elements, { userId: user._id });

function findReadableMatches(call: UserCall, answer: ElementAnswer, phrase: string) {
  const isSearched = memoize((boardId: ElementId) => {
    const board = call.elements.getRow(boardId);
    if (!board || !answer.isAvailable(board)) return false;
    // The quick notes cannot be opened as a board.
    if (getRootBoardType(parseElement(board)) === RootBoardType.QUICK_NOTES) return false;
    return [board, ...getReadableAncestors(answer, boardId)].every(({ state }) => state === 'PRESENT');
  });
  return findMatches(call, phrase).filter(({ boardId }) => isSearched(boardId));
}

async function searchElements(call: UserCall): Promise<ElementSearchResponse> {
  const { types, phrase } = parseElementQuery(readText(call.query, 'query') ?? '');
  if (!phrase && types.length === 0) return { results: [], total: 0 };

  await catchUpIndex(call);
  const hits = findReadableMatches(call, createOwnAnswer(call), phrase)
    .filter(({ elementType }) => types.length === 0 || types.includes(elementType))
    .map((match) => ({ id: match.id, boardId: match.boardId, score: getScore(match) }));
  return { results: orderBy(hits, ['score'], ['desc']).slice(0, MAX_ELEMENT_HITS), total: hits.length };
}

const getModifiedTime = ({ db }: UserCall, boardId: ElementId) =>
  db.get<{ time: number }>('SELECT max(changed_at) AS time FROM elements WHERE board_id = ?1 OR id = ?1', boardId)
    ?.time ?? 0;

function countElements({ db }: UserCall, boardId: ElementId) {
  const rows = db.all<{ type: ElementType; count: number }>(
    `SELECT element_type AS type, count(*) AS count FROM elements
     WHERE board_id = ? AND state = 'PRESENT' GROUP BY element_type`,
    boardId,
  );
  return Object.fromEntries(rows.map(({ type, count }) => [type, count]));
}

type FoundBoard = { _id: ElementId; matches: Match[]; viewedTime: number; modifiedTime: number };

function describeBoard(call: UserCall, answer: ElementAnswer, phrase: string, found: FoundBoard): BoardSearchResult {
  const { matches, ...identity } = found;
  const board = answer.reader.lookup(found._id);
  const records = orderBy(matches, [getScore], ['desc'])
    .slice(0, MAX_INNER_HITS)
    .map(({ id, elementType }) => ({ _id: id, elementType, content: getIndexedTexts(call, id) }));

  return {
    ...identity,
    board: { ...board, id: found._id },
    innerHits: prepareInnerHits(found._id, records, phrase),
    elementCounts: countElements(call, found._id),
    ancestors: getReadableAncestors(answer, found._id)
      .filter(({ elementType }) => isBoard(elementType))
      .map((row) => ({ _id: row.id, title: getTitle(parseElement(row)) ?? '' })),
    score: matches.reduce((sum, match) => sum + getScore(match), 0),
    ownerId: board?.meta?.creator,
    userIds: Object.entries(board?.acl ?? {}).flatMap(([id, value]) => (value > 0 && call.users.get(id) ? id : [])),
  };
}

async function searchBoards(call: UserCall): Promise<BoardSearchResponse> {
  const phrase = toPhrase(readText(call.query, 'query') ?? '');
  const sort = readText(call.query, 'sort') === 'modified' ? 'modified' : 'viewed';
  const offset = Math.max(0, Math.floor(readNumber(call.query, 'offset') ?? 0));
  const size = clamp(Math.floor(readNumber(call.query, 'size') ?? PAGE_SIZE), 1, MAX_PAGE_SIZE);

  await catchUpIndex(call);
  const answer = createOwnAnswer(call);
  const byBoard = Map.groupBy(phrase ? findReadableMatches(call, answer, phrase) : [], ({ boardId }) => boardId);
  const views = new Map(call.history.getViews(call.user._id).map(({ elementId, lastView }) => [elementId, lastView]));
  const boards = Array.from(byBoard, ([_id, matches]) => ({
    _id,
    matches,
    viewedTime: views.get(_id) ?? 0,
    modifiedTime: getModifiedTime(call, _id),
  }));

  const results = orderBy(boards, [`${sort}Time`, 'modifiedTime', '_id'], ['desc'])
    .slice(offset, offset + size)
    .map((found) => describeBoard(call, answer, phrase, found));
  return { results, offset, size: results.length, total: boards.length, sort, timestamp: Date.now() };
}

export const searchRoutes: Route[] = [
  { method: 'GET', path: ELEMENT_SEARCH_ROUTE, handle: searchElements },
  { method: 'GET', path: BOARD_SEARCH_ROUTE, handle: searchBoards },
];
