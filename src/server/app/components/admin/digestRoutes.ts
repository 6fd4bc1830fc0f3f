/*
 * Shows staff how a user's activity digest comes out when it is computed from the stored elements
 * and when it is computed from the notifications. Both lists of events cover the same period and
 * go through the same selection and rendering, so a difference between the results stems from the
 * events that went in. The answer holds both versions and the events that only the elements
 * reveal.
 */
import { differenceBy, escape as escapeHtml, memoize } from 'es-toolkit';
import {
  ADMIN_DIGEST_ROUTE,
  type BoardEvent,
  type DigestAnswer,
  type DigestComputation,
} from '#common/api/adminApi.ts';
import { addDays, getStartOfDay } from '#common/utils/timeUtil.ts';
import { readCount, readNumber, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { DIGEST_TITLE, describeNews, getNotifiedEvents, type Period, selectNews } from '../notifications/digest.ts';
import { getMemberIds } from '../notifications/drafts.ts';
import { logAccess } from './accessLog.ts';
import { requireNamedUser, staffRoute } from './staffRoute.ts';

/** The day that ends at the hour of sending. */
function readPeriod({ query }: UserCall): Period {
  // With dayOffset 0 and sendHour 6 the period runs from six o'clock yesterday to six o'clock
  // today. An hour such as 24 would silently roll over into the next day, so it is refused, as is
  // an offset so large that the date becomes NaN.
  const sendHour = readCount(query, 'sendHour') ?? 0;
  const end = getStartOfDay(addDays(Date.now(), readNumber(query, 'dayOffset') ?? 0)).setHours(sendHour);
  if (sendHour > 23 || Number.isNaN(end)) throw badRequest('There is no such day or hour.');
  return { start: +addDays(end, -1), end };
}

/** An element knows only its last change, so one that has changed again since the period is not found. */
function getStoredEvents(call: UserCall, userId: string, { start, end }: Period) {
  // Many events can lie on the same board, so the members of a board are looked up once per
  // request. A board counts as shared if it has at least two members and the user is one of them.
  const isShared = memoize((boardId: string) => {
    const memberIds = getMemberIds(call, boardId);
    return memberIds.length > 1 && memberIds.includes(userId);
  });
  // The start is included and the end is not, so a change at the very hour of sending falls into
  // one period only.
  return call.db
    .all<BoardEvent>(
      `SELECT /* goes through all */ board_id AS boardId, id AS elementId, element_type AS elementType,
         record ->> '$.meta.modifiedBy' AS actorId, record ->> '$.meta.modifiedTime' AS time
       FROM readable_elements WHERE changed_at >= ?1 AND board_id IS NOT NULL AND time >= ?1 AND time < ?2 ORDER BY time DESC`,
      ...[start, end],
    )
    .filter(({ boardId }) => isShared(boardId));
}

function renderDigest(call: UserCall, events: BoardEvent[]) {
  // Titles and lines are text that users wrote, and they go into HTML, so both are escaped.
  const boards = describeNews(call, events).map(
    ({ title, lines }) =>
      `<h3>${escapeHtml(title)}</h3><ul>${lines.map((line) => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`,
  );
  return `<h2>${DIGEST_TITLE}</h2>${boards.join('') || '<p>Nothing has changed on the boards you share.</p>'}`;
}

/** Works the digest out twice, from the elements and from the notifications, to show what the latter have missed. */
function compareDigests(call: UserCall): DigestAnswer {
  const userId = requireNamedUser(call, readText(call.query, 'userId'))._id;
  const period = readPeriod(call);
  logAccess(call, userId, 'Activity digest');

  const [stored, notified] = [getStoredEvents(call, userId, period), getNotifiedEvents(call, userId, period)];
  const [expected, cached] = [selectNews(call, userId, stored), selectNews(call, userId, notified)];
  const describe = (input: BoardEvent[], used: BoardEvent[]): DigestComputation => ({
    data: { inputCount: input.length, usedCount: used.length },
    template: renderDigest(call, used),
  });
  // Events are compared by element id and in one direction: what only the notifications know does
  // not appear among the missing ones.
  return {
    expected: describe(stored, expected),
    cached: describe(notified, cached),
    missingBoardEvents: differenceBy(expected, cached, ({ elementId }) => elementId),
  };
}

export const digestRoutes: Route[] = [staffRoute('GET', ADMIN_DIGEST_ROUTE, compareDigests)];
