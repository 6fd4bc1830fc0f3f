import { BOARDS_ROUTE, ELEMENTS_ROUTE, type ElementFetchError } from '#common/api/elementsApi.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { readFlag, readIds, readList, readNumber } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import type { ElementRow } from '../elementStore/elementRows.ts';
import { findNeededLink } from '../permissions/followedLinks.ts';
import { countGuestView } from '../sharing/boardViews.ts';
import { getReadableAncestors } from './ancestors.ts';
import { createBoardLoader } from './boardLoader.ts';
import { BOARD_REFUSALS, findBoardRefusal } from './boardRefusals.ts';
import { createElementAnswer, type ElementAnswer } from './elementAnswer.ts';

const DATA_LIFETIME = 30 * MINUTE;

function startAnswer({ elements, holder, setHeaders, getTime }: GuestCall) {
  setHeaders({ [CUSTOM_HTTP_HEADERS.DATA_EXPIRY]: DATA_LIFETIME, [CUSTOM_HTTP_HEADERS.DATA_FETCHED_TIME]: getTime() });
  return createElementAnswer(elements, holder);
}

const hasReadableClone = (answer: ElementAnswer, original: ElementRow) =>
  answer.elements.getRowsLinkingTo(original.id).some((row) => isClone(row.elementType) && answer.isAvailable(row));

function getElements(call: GuestCall) {
  const answer = startAnswer(call);
  const loadAncestors = readFlag(call.query, 'loadAncestors');

  for (const id of readIds(call.query)) {
    const row = call.elements.getRow(id);
    if (!row || row.state === 'DELETED') continue;

    if (answer.isReadable(row)) {
      answer.add(row);
      if (loadAncestors) getReadableAncestors(answer, id).forEach(answer.add);
    } else if (hasReadableClone(answer, row)) answer.addOriginal(row);
    else answer.addSkeleton(id);
  }
  return answer.toBody(call.comments, { errors: {} });
}

function getBoards(call: GuestCall) {
  const { query, elements, user } = call;
  const answer = startAnswer(call);
  const loader = createBoardLoader(answer, {
    loadNextBoards: readFlag(query, 'loadNextBoards'),
    loadAncestors: readFlag(query, 'loadAncestors'),
    afterTimestamp: readNumber(query, 'afterTimestamp'),
  });
  const errors: ElementFetchError[] = [];
  const boardIds = new Set<string>();

  /** A window without a token does not know the link by which its user holds the board, and would let them only read. */
  const findUnknownLink = (boardId: string) =>
    user && readList(query, 'tokens').length === 0 ? findNeededLink(call, user._id, boardId) : undefined;

  /** Answers the reason for which the board of an element is withheld, and reports it. */
  function reportRefusal(id: string, boardId: string | null | undefined) {
    const link = boardId ? findUnknownLink(boardId) : undefined;
    const found = boardId ? findBoardRefusal(answer.reader, boardId) : BOARD_REFUSALS.notFound;
    const refusal = found ?? (link && BOARD_REFUSALS.denied);
    if (!refusal) return undefined;
    const { status, code, message } = refusal;
    errors.push({ id, code, message, permissionId: status === 403 ? link?.id : undefined });
    return refusal;
  }

  for (const id of readIds(query)) {
    const boardId = elements.getNearestBoardId(id);
    if (!reportRefusal(id, boardId) && boardId) boardIds.add(boardId);
  }

  for (const board of [...boardIds].flatMap((id) => elements.getRow(id) ?? [])) loader.load(board);
  // The tile of a shortcut to a deleted board says why it cannot be opened.
  for (const id of loader.getDeletedTargetIds()) reportRefusal(id, id);
  for (const id of boardIds) countGuestView(call, id);
  if (readFlag(query, 'excludeSelf')) boardIds.forEach(answer.remove);

  return answer.toBody(call.comments, {
    errors: Object.fromEntries(errors.map((error) => [error.id, error])),
    canvasOrder: {},
    removedIds: loader.getRemovedIds(),
  });
}

export const boardRoutes: Route[] = [
  { method: 'GET', path: ELEMENTS_ROUTE, access: 'guest', handle: getElements },
  { method: 'GET', path: BOARDS_ROUTE, access: 'guest', handle: getBoards },
];
