import { clamp, compact, keyBy, memoize, orderBy } from 'es-toolkit';
import type { BoardSearchResponse, BoardSearchResult, ElementSearchResponse } from '#common/api/searchApi.ts';
import { prepareInnerHits } from '#common/boards/search/prepareBoardSearchInnerHits.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isRootOfList } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { type PermissionHolder, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { isTemplatePublicParentBoard } from '#common/templates/templateUtil.ts';
import type { Stores } from '../../serviceContext.ts';
import { getReadableAncestors } from '../boards/ancestors.ts';
import { createElementAnswer } from '../boards/elementAnswer.ts';
import { parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import { getFollowedLinks } from '../permissions/followedLinks.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import {
  gatherMatches,
  getBestMatches,
  getBestMatchesOn,
  getMatchedBoards,
  getScore,
  type Query,
} from './searchMatches.ts';

const PAGE_SIZE = 20;
const MAX_PAGE_SIZE = 100;
const MAX_ELEMENT_HITS = 500;
const MAX_INNER_HITS = 20;

type SearchStores = Pick<Stores, 'db' | 'elements' | 'users' | 'history' | 'permissions'>;
export type SearchRequest = { userId: string; text: string };
export type BoardSearchRequest = SearchRequest & { sort: 'modified' | 'viewed'; offset: number; size?: number };

/** What the user can open from a result, which the link that this request may carry has no part in. */
function createScope(stores: SearchStores, userId: string) {
  const links = getFollowedLinks(stores, userId);
  const answer = createElementAnswer(stores.elements, { userId, links });
  const isReadableBy = (holder: PermissionHolder, boardId: ElementId) =>
    canRead(resolvePermission(answer.reader.lookup, boardId, holder));
  const getPermissionId = (boardId: ElementId) =>
    isReadableBy({ userId }, boardId) ? undefined : links.find((link) => isReadableBy({ links: [link] }, boardId))?.id;
  return { answer, getPermissionId };
}

type Scope = ReturnType<typeof createScope>;

/** The boards with matches that the user can read and would look on. */
function findSearchedBoards({ db, elements }: SearchStores, { answer }: Scope, query: Query) {
  if (!query.phrase && query.types.length === 0) return [];
  const isPublicTemplate = memoize((id: ElementId) => isTemplatePublicParentBoard(elements.get(id)));

  function isSearched(boardId: ElementId) {
    const board = elements.getRow(boardId);
    if (!board || !answer.isAvailable(board) || isRootOfList(parseElement(board))) return false;
    const path = [board, ...getReadableAncestors(answer, boardId)];
    // Everybody can read the public templates, but nobody looks for what their examples say.
    return path.every(({ id, state }) => state === 'PRESENT' && !isPublicTemplate(id));
  }
  gatherMatches(db, query);
  return getMatchedBoards(db).filter(({ boardId }) => isSearched(boardId));
}

export function searchElements(stores: SearchStores, { userId, text }: SearchRequest): ElementSearchResponse {
  const query = parseElementQuery(text);
  const scope = createScope(stores, userId);
  const boards = findSearchedBoards(stores, scope, query);
  const describeLink = memoize((boardId: ElementId) => {
    const permissionId = scope.getPermissionId(boardId);
    return permissionId ? { permissionId, boardTitle: getTitle(stores.elements.get(boardId)) ?? '' } : {};
  });
  const boardIds = boards.map(({ boardId }) => boardId);
  const results = getBestMatches(stores.db, boardIds, MAX_ELEMENT_HITS).map((hit) => ({
    id: hit.id,
    boardId: hit.boardId,
    score: getScore(hit),
    ...describeLink(hit.boardId),
  }));
  return { results, total: boards.reduce((sum, { count }) => sum + count, 0) };
}

function getModifiedTimes({ db }: SearchStores, boardIds: ElementId[]) {
  const rows = db.all<{ id: ElementId; time: number }>(
    `SELECT value AS id, (SELECT max(changed_at) FROM elements WHERE board_id = value OR id = value) AS time
     FROM json_each(?)`,
    JSON.stringify(boardIds),
  );
  return keyBy(rows, ({ id }) => id);
}

function countElements({ db }: SearchStores, boardId: ElementId) {
  const rows = db.all<{ type: ElementType; count: number }>(
    `SELECT element_type AS type, count(*) AS count FROM elements
     WHERE board_id = ? AND state = 'PRESENT' GROUP BY element_type`,
    boardId,
  );
  return Object.fromEntries(rows.map(({ type, count }) => [type, count]));
}

type FoundBoard = { _id: ElementId; score: number; viewedTime: number; modifiedTime: number };

const withVisibleAcl = ({ reader }: Scope['answer'], board: StoredElement) => ({
  ...board,
  acl: getVisibleAcl(reader, board),
});

function describeBoard(stores: SearchStores, scope: Scope, query: Query, found: FoundBoard): BoardSearchResult {
  const { answer } = scope;
  const board = answer.reader.lookup(found._id);
  const ancestors = getReadableAncestors(answer, found._id)
    .filter(({ elementType }) => isBoard(elementType))
    .map(parseElement);
  const people = getPersonEntries(compact([board, ...ancestors]).map((each) => withVisibleAcl(answer, each)));
  const records = getBestMatchesOn(stores.db, query, found._id, MAX_INNER_HITS).map(({ id, elementType, texts }) => ({
    _id: id,
    elementType,
    content: JSON.parse(texts) as string[],
  }));

  return {
    ...found,
    board: { ...(board && withVisibleAcl(answer, board)), id: found._id },
    permissionId: scope.getPermissionId(found._id),
    innerHits: prepareInnerHits(found._id, records, query.phrase),
    elementCounts: countElements(stores, found._id),
    ancestors: ancestors.map((ancestor) => ({ _id: ancestor._id, title: getTitle(ancestor) ?? '' })),
    ownerId: board?.meta?.creator,
    userIds: people.flatMap(({ aclId, value }) => (value > 0 && stores.users.get(aclId) ? aclId : [])),
  };
}

export function searchBoards(stores: SearchStores, request: BoardSearchRequest): BoardSearchResponse {
  const { userId, text, sort, offset } = request;
  const size = clamp(request.size ?? PAGE_SIZE, 1, MAX_PAGE_SIZE);
  const query = parseElementQuery(text);
  const scope = createScope(stores, userId);
  const matched = findSearchedBoards(stores, scope, query);
  const views = new Map(stores.history.getViews(userId).map(({ elementId, lastView }) => [elementId, lastView]));
  const modified = getModifiedTimes(
    stores,
    matched.map(({ boardId }) => boardId),
  );
  const boards = matched.map(({ boardId: _id, score }): FoundBoard => {
    return { _id, score, viewedTime: views.get(_id) ?? 0, modifiedTime: modified[_id]?.time ?? 0 };
  });

  const page = orderBy(boards, [`${sort}Time`, 'modifiedTime', '_id'], ['desc']).slice(offset, offset + size);
  const results = page.map((found) => describeBoard(stores, scope, query, found));
  return { results, offset, size: results.length, total: boards.length, sort, timestamp: Date.now() };
}
