import {
  NOTIFICATIONS_ROUTE,
  type NotificationsQuery,
  type NotificationsResponse,
} from '#common/api/notificationsApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { http } from '../utils/services/http/http.ts';

const TIMEOUT = 15 * SECOND;

export const fetchNotifications = async (params: NotificationsQuery) =>
  (await http<NotificationsResponse>({ url: NOTIFICATIONS_ROUTE, params, timeout: TIMEOUT })).data;
