import { countBy, groupBy, memoize, uniqBy } from 'es-toolkit';
import type { BoardEvent } from '#common/api/adminApi.ts';
import { describeElementTypes } from '#common/notifications/notificationUtils.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import { DAY, HOUR, MINUTE, WEEK } from '#common/utils/timeUtil.ts';
import type { ServiceContext, Stores } from '../../serviceContext.ts';
import { createFollowingReader } from '../permissions/followedLinks.ts';
import type { StoredUser } from '../users/userStore.ts';
import { getFollowerIds } from './drafts.ts';
import { quoteTitle } from './mentions.ts';

export type Period = { start: number; end: number };

export const DIGEST_TITLE = 'Your daily summary';

/** The time of day on the receiver's clock. */
const SEND_TIME = 8 * HOUR;
/** How far a digest reaches back after days on which the service has not run. */
const LONGEST_PERIOD = WEEK;
const MAX_NOTIFICATIONS = 10_000;

export const getNotifiedEvents = ({ notifications }: Stores, userId: string, { start, end }: Period) =>
  notifications
    .getBetween(userId, start - 1, end, MAX_NOTIFICATIONS)
    .flatMap(({ elementId: boardId, timestamp, details }) =>
      Object.entries(details?.elementChanges ?? {}).flatMap(([elementId, { elementType, modifiedBy }]): BoardEvent[] =>
        elementType && modifiedBy ? [{ boardId, elementId, elementType, actorId: modifiedBy, time: timestamp }] : [],
      ),
    );

/** Each element once: other people's changes to what is still there, on boards that the user follows and may still read. */
export function selectNews(stores: Stores, userId: string, events: BoardEvent[]) {
  const { canRead } = createFollowingReader(stores, { userId });
  const isFollowed = memoize((id: string) => canRead(id) && getFollowerIds(stores, id).includes(userId));
  const isNews = ({ boardId, elementId, actorId }: BoardEvent) =>
    actorId !== userId && stores.elements.getRow(elementId)?.state === 'PRESENT' && isFollowed(boardId);
  return uniqBy(events.filter(isNews), ({ elementId }) => elementId);
}

/** For each board its title and a line for each person. */
export function describeNews({ elements, users }: Stores, events: BoardEvent[]) {
  function describeActor([actorId, own]: [string, BoardEvent[]]) {
    const counts = countBy(own, ({ elementType }) => elementType);
    return `${users.get(actorId)?.name?.displayName || 'Someone'} changed ${describeElementTypes(counts)}`;
  }
  return Object.entries(groupBy(events, ({ boardId }) => boardId)).map(([boardId, onBoard]) => ({
    boardId,
    title: quoteTitle(elements.get(boardId)) ?? 'Untitled board',
    lines: Object.entries(groupBy(onBoard, ({ actorId }) => actorId)).map(describeActor),
  }));
}

function getLastSendTime({ timezoneOffset = new Date().getTimezoneOffset() }: StoredUser) {
  const shift = SEND_TIME + Math.round(timezoneOffset) * MINUTE;
  return Math.floor((Date.now() - shift) / DAY) * DAY + shift;
}

/** Each period is handed out once, and the next begins where it has ended. */
function takeDuePeriod({ db }: Stores, user: StoredUser): Period | undefined {
  const end = getLastSendTime(user);
  const last = db.get<{ end: number }>('SELECT period_end AS end FROM past_digests WHERE user_id = ?', user._id);
  if (last && last.end >= end) return undefined;
  db.run('INSERT OR REPLACE INTO past_digests (user_id, period_end) VALUES (?, ?)', user._id, end);
  return { start: Math.max(last?.end ?? 0, end - LONGEST_PERIOD), end };
}

export const getDigestReceiverIds = ({ notifications }: Stores) =>
  notifications.getReceiverIds(Date.now() - DAY - LONGEST_PERIOD);

/** At most one mail a day, and none for a day without news. */
export function sendDueDigest(context: ServiceContext, userId: string) {
  const { users, mailer, unsubscribeLinks } = context;
  const category = COMMUNICATION_PREFERENCES.ACTIVITY_DIGEST;
  const user = users.get(userId);
  const period = user && takeDuePeriod(context, user);
  if (!period || !user.email || user.isInvited || !wantsCommunication(user, 'emailPreferences', category)) return;

  const boards = describeNews(context, selectNews(context, userId, getNotifiedEvents(context, userId, period)));
  if (boards.length === 0) return;
  mailer.send(user.email, {
    subject: DIGEST_TITLE,
    paragraphs: boards,
    button:
      boards.length === 1
        ? { label: 'Open the board', path: getBoardUrl(boards[0]) }
        : { label: 'Open your boards', path: '/' },
    unsubscribePath: unsubscribeLinks.getPath(user.email, category),
  });
}
