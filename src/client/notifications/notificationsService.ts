import { NOTIFICATIONS_ROUTE, type NotificationsResponse } from '#common/api/notificationsApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../utils/services/http/http.ts';

const TIMEOUT = 15 * SECOND;

/** With `after` 0, the newest page. */
export const fetchNotifications = (params: { after?: number; before?: number }): AppThunk<Promise<void>> =>
  asyncResource(
    AsyncResourceType.notifications,
    null,
    true,
  )(() => http<NotificationsResponse>({ url: NOTIFICATIONS_ROUTE, params, timeout: TIMEOUT }));
