import { NOTIFICATIONS_ROUTE, type NotificationsResponse } from '#common/api/notificationsApi.ts';
import { readList, readNumber } from '../../http/input.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { pushRoutes } from './pushRoutes.ts';

const PAGE_SIZE = 50;

function getNotifications({ notifications: store, user, query }: UserCall): NotificationsResponse {
  const ids = readList(query, 'ids');
  const after = readNumber(query, 'after') ?? 0;
  const before = readNumber(query, 'before') ?? Number.MAX_SAFE_INTEGER;
  const notifications =
    ids.length > 0 ? store.getByIds(user._id, ids) : store.getBetween(user._id, after, before, PAGE_SIZE);
  const oldest = Math.min(before, ...notifications.map(({ timestamp }) => timestamp));
  return { notifications, hasMore: store.getBetween(user._id, 0, oldest, 1).length > 0 };
}

export const notificationRoutes: Route[] = [
  { method: 'GET', path: NOTIFICATIONS_ROUTE, handle: getNotifications },
  ...pushRoutes,
];
