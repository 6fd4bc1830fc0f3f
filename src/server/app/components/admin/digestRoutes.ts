import { differenceBy, escape as escapeHtml, groupBy, memoize, uniqBy } from 'es-toolkit';
import {
  ADMIN_DIGEST_ROUTE,
  type BoardEvent,
  type DigestAnswer,
  type DigestComputation,
} from '#common/api/adminApi.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { addDays, getStartOfDay } from '#common/utils/timeUtil.ts';
import { readCount, readNumber, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { getMemberIds, isSubscribed } from '../notifications/drafts.ts';
import { logAccess } from './accessLog.ts';
import { requireNamedUser, staffRoute } from './staffRoute.ts';

type Period = { start: number; end: number };

const MAX_NOTIFICATIONS = 10_000;

/** The day that ends at the hour of sending. */
function readPeriod({ query }: UserCall): Period {
  const sendHour = readCount(query, 'sendHour') ?? 0;
  const end = getStartOfDay(addDays(Date.now(), readNumber(query, 'dayOffset') ?? 0)).setHours(sendHour);
  if (sendHour > 23 || Number.isNaN(end)) throw badRequest('There is no such day or hour.');
  return { start: +addDays(end, -1), end };
}

/** An element knows only its last change, so one that has changed again since the period is not found. */
function getStoredEvents(call: UserCall, userId: string, { start, end }: Period) {
  const isShared = memoize((boardId: string) => {
    const memberIds = getMemberIds(call, boardId);
    return memberIds.length > 1 && memberIds.includes(userId);
  });
  return call.db
    .all<BoardEvent>(
      `SELECT board_id AS boardId, id AS elementId, element_type AS elementType,
         record ->> '$.meta.modifiedBy' AS actorId, record ->> '$.meta.modifiedTime' AS time
       FROM elements WHERE changed_at >= ?1 AND board_id IS NOT NULL AND time >= ?1 AND time < ?2 ORDER BY time DESC`,
      ...[start, end],
    )
    .filter(({ boardId }) => isShared(boardId));
}

const getNotifiedEvents = ({ notifications }: UserCall, userId: string, { start, end }: Period) =>
  notifications
    .getBetween(userId, start - 1, end, MAX_NOTIFICATIONS)
    .flatMap(({ elementId: boardId, timestamp, details }) =>
      Object.entries(details?.elementChanges ?? {}).flatMap(([elementId, { elementType, modifiedBy }]): BoardEvent[] =>
        elementType && modifiedBy ? [{ boardId, elementId, elementType, actorId: modifiedBy, time: timestamp }] : [],
      ),
    );

/** Each element once: other people's changes to what is still there, on boards that the user follows. */
function selectNews(call: UserCall, userId: string, events: BoardEvent[]) {
  const isFollowed = memoize((id: string) => getMemberIds(call, id).includes(userId) && isSubscribed(call, userId, id));
  const isNews = ({ boardId, elementId, actorId }: BoardEvent) =>
    actorId !== userId && call.elements.getRow(elementId)?.state === 'PRESENT' && isFollowed(boardId);
  return uniqBy(events.filter(isNews), ({ elementId }) => elementId);
}

function renderDigest({ elements, users }: UserCall, events: BoardEvent[]) {
  function renderActor([actorId, { length }]: [string, BoardEvent[]]) {
    const changes = `${length} ${pluralise('item', length)}`;
    return `<li>${escapeHtml(`${users.get(actorId)?.name?.displayName ?? 'Someone'} changed ${changes}`)}</li>`;
  }

  const boards = Object.entries(groupBy(events, ({ boardId }) => boardId)).map(([boardId, onBoard]) => {
    const title = escapeHtml(String(getTitle(elements.get(boardId)) || 'Untitled board'));
    const lines = Object.entries(groupBy(onBoard, ({ actorId }) => actorId)).map(renderActor);
    return `<h3>${title}</h3><ul>${lines.join('')}</ul>`;
  });
  return `<h2>Your daily summary</h2>${boards.join('') || '<p>Nothing has changed on the boards you share.</p>'}`;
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
  return {
    expected: describe(stored, expected),
    cached: describe(notified, cached),
    missingBoardEvents: differenceBy(expected, cached, ({ elementId }) => elementId),
  };
}

export const digestRoutes: Route[] = [staffRoute('GET', ADMIN_DIGEST_ROUTE, compareDigests)];
