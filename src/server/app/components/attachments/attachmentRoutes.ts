import { TRACK_DOWNLOAD_ROUTE } from '#common/api/attachmentsApi.ts';
import type { Route } from '../../http/route.ts';

// The service keeps no statistics, so a download is only acknowledged.
export const attachmentRoutes: Route[] = [
  { method: 'GET', path: TRACK_DOWNLOAD_ROUTE, access: 'guest', handle: () => ({}) },
];
