import { clamp, compact, memoize, orderBy } from 'es-toolkit';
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
import { ElementType } from '#common/elements/elementTypes.ts';
import { getRootBoardType, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { type PermissionHolder, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { isTemplatePublicParentBoard } from '#common/templates/templateUtil.ts';
import { readNumber, readText } from '../../http/input.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { getReadableAncestors } from '../boards/ancestors.ts';
import { createElementAnswer } from '../boards/elementAnswer.ts';
import { parseElement, type StoredElement } from '../elementStore/elementStore.ts';
import { getFollowedLinks } from '../permissions/followedLinks.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import { catchUpIndex, findMatches, forEachInSlices, getIndexedTexts, type Match } from './searchIndex.ts';

const PAGE_SIZE = 20;
const MAX_PAGE_SIZE = 100;
const MAX_ELEMENT_HITS = 500;
const MAX_INNER_HITS = 20;
const TITLE_SCORE = 5;

const getScore = ({ elementType }: Match) => (elementType === ElementType.BOARD_TYPE ? TITLE_SCORE : 1);

/** What the user can open from a result, which the link that this request may carry has no part in. */
function createScope(call: UserCall) {
  const userId = call.user._id;
  const links = getFollowedLinks(call, userId);
  const answer = createElementAnswer(call.elements, { userId, links });
  const isReadableBy = (holder: PermissionHolder, boardId: ElementId) =>
    canRead(resolvePermission(answer.reader.lookup, boardId, holder));
  const getPermissionId = (boardId: ElementId) =>
    isReadableBy({ userId }, boardId) ? undefined : links.find((link) => isReadableBy({ links: [link] }, boardId))?.id;
  return { answer, getPermissionId };
}

type Scope = ReturnType<typeof createScope>;

const compareRanks = (a: Match, b: Match) => getScore(b) - getScore(a) || b.time - a.time;

/**
 * Titles first, then the latest change. A single letter matches tens of thousands, too many to sort at once. The latest
 * stand last in the index, so from there few of the others are ever better than what is held.
 */
function takeBest(matches: readonly Match[], limit: number) {
  let best: Match[] = [];
  let worst: Match | undefined;
  for (const match of matches.toReversed()) {
    if (worst && compareRanks(match, worst) >= 0) continue;
    best.push(match);
    if (best.length < 2 * limit) continue;
    best = best.sort(compareRanks).slice(0, limit);
    worst = best.at(-1);
  }
  return best.sort(compareRanks).slice(0, limit);
}

type ElementQuery = ReturnType<typeof parseElementQuery>;

async function findReadableMatches(call: UserCall, { answer }: Scope, { phrase, types }: ElementQuery) {
  if (!phrase && types.length === 0) return [];
  const isPublicTemplate = memoize((id: ElementId) => isTemplatePublicParentBoard(call.elements.get(id)));
  const isSearched = memoize((boardId: ElementId) => {
    const board = call.elements.getRow(boardId);
    if (!board || !answer.isAvailable(board)) return false;
    const rootBoardType = getRootBoardType(parseElement(board));
    // The other roots, such as the templates and the archive, only hold boards and cannot be opened as one.
    if (rootBoardType && rootBoardType !== RootBoardType.WORKSPACE) return false;
    const path = [board, ...getReadableAncestors(answer, boardId)];
    // Everybody can read the public templates, but nobody looks for what their examples say.
    return path.every(({ id, state }) => state === 'PRESENT' && !isPublicTemplate(id));
  });
  const matches = await findMatches(call, phrase, isSearched);
  return types.length > 0 ? matches.filter(({ elementType }) => types.includes(elementType)) : matches;
}

async function searchElements(call: UserCall): Promise<ElementSearchResponse> {
  const query = parseElementQuery(readText(call.query, 'query') ?? '');
  await catchUpIndex(call);
  const scope = createScope(call);
  const hits = await findReadableMatches(call, scope, query);
  const describeLink = memoize((boardId: ElementId) => {
    const permissionId = scope.getPermissionId(boardId);
    return permissionId ? { permissionId, boardTitle: getTitle(call.elements.get(boardId)) ?? '' } : {};
  });
  const results = takeBest(hits, MAX_ELEMENT_HITS).map((hit) => ({
    id: hit.id,
    boardId: hit.boardId,
    score: getScore(hit),
    ...describeLink(hit.boardId),
  }));
  return { results, total: hits.length };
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

const withVisibleAcl = ({ reader }: Scope['answer'], board: StoredElement) => ({
  ...board,
  acl: getVisibleAcl(reader, board),
});

function describeBoard(call: UserCall, scope: Scope, phrase: string, found: FoundBoard): BoardSearchResult {
  const { answer } = scope;
  const { matches, ...identity } = found;
  const board = answer.reader.lookup(found._id);
  const ancestors = getReadableAncestors(answer, found._id)
    .filter(({ elementType }) => isBoard(elementType))
    .map(parseElement);
  const people = getPersonEntries(compact([board, ...ancestors]).map((each) => withVisibleAcl(answer, each)));
  const records = takeBest(matches, MAX_INNER_HITS).map(({ id, elementType }) => ({
    _id: id,
    elementType,
    content: getIndexedTexts(call, id),
  }));

  return {
    ...identity,
    board: { ...(board && withVisibleAcl(answer, board)), id: found._id },
    permissionId: scope.getPermissionId(found._id),
    innerHits: prepareInnerHits(found._id, records, phrase),
    elementCounts: countElements(call, found._id),
    ancestors: ancestors.map((ancestor) => ({ _id: ancestor._id, title: getTitle(ancestor) ?? '' })),
    score: matches.reduce((sum, match) => sum + getScore(match), 0),
    ownerId: board?.meta?.creator,
    userIds: people.flatMap(({ aclId, value }) => (value > 0 && call.users.get(aclId) ? aclId : [])),
  };
}

async function searchBoards(call: UserCall): Promise<BoardSearchResponse> {
  const query = parseElementQuery(readText(call.query, 'query') ?? '');
  const sort = readText(call.query, 'sort') === 'modified' ? 'modified' : 'viewed';
  const offset = Math.max(0, Math.floor(readNumber(call.query, 'offset') ?? 0));
  const size = clamp(Math.floor(readNumber(call.query, 'size') ?? PAGE_SIZE), 1, MAX_PAGE_SIZE);

  await catchUpIndex(call);
  const scope = createScope(call);
  const byBoard = Map.groupBy(await findReadableMatches(call, scope, query), ({ boardId }) => boardId);
  const views = new Map(call.history.getViews(call.user._id).map(({ elementId, lastView }) => [elementId, lastView]));
  const boards: FoundBoard[] = [];
  await forEachInSlices(byBoard, ([_id, matches]) =>
    boards.push({ _id, matches, viewedTime: views.get(_id) ?? 0, modifiedTime: getModifiedTime(call, _id) }),
  );

  const results: BoardSearchResult[] = [];
  const page = orderBy(boards, [`${sort}Time`, 'modifiedTime', '_id'], ['desc']).slice(offset, offset + size);
  await forEachInSlices(page, (found) => results.push(describeBoard(call, scope, query.phrase, found)));
  return { results, offset, size: results.length, total: boards.length, sort, timestamp: Date.now() };
}

export const searchRoutes: Route[] = [
  { method: 'GET', path: ELEMENT_SEARCH_ROUTE, handle: searchElements },
  { method: 'GET', path: BOARD_SEARCH_ROUTE, handle: searchBoards },
];
