import type { Route } from '../../http/route.ts';

// The service makes no notifications, but the workspace does not start without this answer.
export const notificationRoutes: Route[] = [
  { method: 'GET', path: 'notifications', handle: () => ({ notifications: [], hasMore: false }) },
];
