import { NOTIFICATIONS_ROUTE, type NotificationsResponse } from '#common/api/notificationsApi.ts';
import type { Route } from '../../http/route.ts';

// The service makes no notifications yet.
export const notificationRoutes: Route[] = [
  {
    method: 'GET',
    path: NOTIFICATIONS_ROUTE,
    handle: (): NotificationsResponse => ({ notifications: [], hasMore: false }),
  },
];
