import { afterEach, expect, it, vi } from 'vitest';
import { addOrUpdateNotifications } from '#common/notifications/notificationActions.ts';
import { NOTIFICATIONS_MARK_ELEMENTS_SEEN } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { getCurrentTime, HOUR } from '#common/utils/timeUtil.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { markNotificationsChecked } from '../user/currentUserActions.ts';
import { fetchedAsyncResource } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { http } from '../utils/services/http/http.ts';
import { noteServiceTime } from '../utils/services/http/serviceClock.ts';
import {
  createDebouncedMarkNotificationElementsAsSeen,
  fetchMissingNotifications,
  fetchNotifications,
} from './notificationActions.ts';
import { getNotificationGroups, newNotificationsCountSelector } from './notificationGroupsSelector.ts';
import { notificationsFilteringMiddleware } from './notificationsFilteringMiddleware.ts';
import { getNotifications } from './notificationsSelector.ts';

vi.mock('../utils/services/http/http.ts');
vi.mock('../utils/dom/domUtil.ts', async (load) => ({ ...(await load<object>()), getIsPageVisible: () => true }));
vi.mock('./notificationDataFetchActions.ts', () => ({ fetchReferencedNotificationsData: () => () => {} }));

afterEach(() => vi.useRealTimers());

function storeWith(...records: Partial<Notification>[]) {
  const store = createBoardStore();
  const base = { type: 'COMMENT', userId: 'ada', elementId: 'board' } as const;
  const notifications = records.map((fields, index) => ({ ...base, _id: `n${index}`, timestamp: index, ...fields }));
  store.dispatch(addOrUpdateNotifications({ userId: 'ada', notifications }));
  return store;
}

const viewed = { viewedTimestamp: 5 };
const reply = (threadId: string) => ({ isReply: true, details: { commentThreadIds: [threadId] } });

it.each<[Partial<Notification>, Partial<Notification>, number]>([
  [viewed, {}, 1],
  [{}, {}, 2],
  [viewed, viewed, 2],
  [viewed, { elementId: 'other' }, 2],
  [{ ...viewed, ...reply('a') }, reply('a'), 1],
  [{ ...viewed, ...reply('a') }, reply('b'), 2],
  [{ ...viewed, type: 'MENTION' }, { type: 'MENTION' }, 2],
])('of %j and then %j, %i stay', (older, newer, count) => {
  expect(getNotifications(storeWith(older, newer).getState())).toHaveLength(count);
});

it('sends the views of a moment as one action, and none twice', () => {
  vi.useFakeTimers();
  const store = storeWith({});
  const mark = createDebouncedMarkNotificationElementsAsSeen();
  const see = (notificationId: string, elementId: string, wait: number) => {
    store.dispatch(mark({ views: [{ notificationId, elementId }] }));
    vi.advanceTimersByTime(wait);
  };

  see('n0', 'a', 300);
  see('not loaded', 'b', 500);
  see('n0', 'a', 500);

  expect(store.dispatched.slice(1)).toMatchObject([{ views: [{ elementId: 'a' }, { elementId: 'b' }] }]);
  expect(getNotifications(store.getState())).toMatchObject([
    { details: { elementChanges: { a: { seen: expect.any(Number) } } } },
  ]);
});

it('gathers the views of one walk under the topmost board', () => {
  const view = (elementId: string, actorId: string, ...ancestorIds: string[]) =>
    ({ type: 'BOARD_VIEW', elementId, actorIds: [actorId], details: { ancestorIds } }) satisfies Partial<Notification>;
  const store = storeWith(
    view('garden', 'bo', 'home'),
    view('shed', 'bo', 'home', 'garden'),
    view('pond', 'cy', 'garden'),
  );
  expect(getNotificationGroups(store.getState()).map(({ id, notifications }) => [id, notifications.length])).toEqual([
    ['pond', 1],
    ['garden', 2],
  ]);
});

it('keeps templates and general notices apart from the news of boards', () => {
  const store = storeWith({}, { type: 'NEW_TEMPLATE' }, { elementId: '' }, { type: 'SHARE', elementId: undefined });
  expect(getNotificationGroups(store.getState())).toMatchObject([
    { groupType: 'GENERAL', notifications: [{ _id: 'n3' }, { _id: 'n2' }] },
    { groupType: 'TEMPLATE', id: 'board', notifications: [{ _id: 'n1' }] },
    { groupType: 'ELEMENT', id: 'board', notifications: [{ _id: 'n0' }] },
  ]);
});

it('drops what a fetched page no longer names, but neither older pages nor what arrives meanwhile', async () => {
  const store = storeWith({}, {}, {});
  const [, kept] = getNotifications(store.getState());
  vi.mocked(http, { partial: true }).mockResolvedValue({ data: { notifications: [kept], hasMore: true } });

  const fetching = store.dispatch(fetchNotifications({ after: 0 }));
  store.dispatch(addOrUpdateNotifications({ userId: 'ada', notifications: [{ ...kept, _id: 'late', timestamp: 9 }] }));
  await fetching;
  expect(getNotifications(store.getState()).map(({ _id }) => _id)).toEqual(['n0', 'n1', 'late']);
});

it('asks for single notifications by their ids, for those alone that are missing', async () => {
  const store = storeWith({}, {});
  const [held] = getNotifications(store.getState());
  const found = { ...held, _id: 'lost', timestamp: 0 };
  vi.mocked(http, { partial: true })
    .mockReset()
    .mockResolvedValue({ data: { notifications: [found], hasMore: false } });

  await store.dispatch(fetchMissingNotifications({ notificationIds: ['n0'] }));
  expect(http).not.toHaveBeenCalled();
  // Another window has shown it: all that is known here is what was seen of it.
  const views = [{ notificationId: 'lost', elementId: 'a' }];
  store.dispatch({ type: NOTIFICATIONS_MARK_ELEMENTS_SEEN, views, commentViews: [], timestamp: 1 });
  await store.dispatch(fetchMissingNotifications({ notificationIds: ['n0', 'lost'] }));
  expect(vi.mocked(http).mock.calls[0][0].params).toMatchObject({ ids: 'lost' });
  expect(getNotifications(store.getState())).toContainEqual(found);
});

it.each([
  [0, ['here', 'there']],
  [1, ['there']],
])('of a page after %i, rings for %j', (after, expected) => {
  const store = storeWith();
  const notifications = ['here', 'there'].map((_id) => ({
    _id,
    type: 'COMMENT',
    userId: 'ada',
    elementId: _id === 'here' ? 'board' : 'other',
  }));
  const next = vi.fn();
  const data = { after, notifications, hasMore: false };
  notificationsFilteringMiddleware(store)(next)(fetchedAsyncResource('notifications', ['all'], { data }));
  expect(next.mock.lastCall?.[0].data.notifications.map(({ _id }: Notification) => _id)).toEqual(expected);
});

it('counts what comes after the last look, although the clock of this computer is ahead', () => {
  const store = storeWith({ timestamp: getCurrentTime() - HOUR });
  noteServiceTime(new Date(getCurrentTime() - 2 * HOUR).toUTCString());
  store.dispatch(markNotificationsChecked());
  expect(newNotificationsCountSelector(store.getState())).toBe(1);
});
