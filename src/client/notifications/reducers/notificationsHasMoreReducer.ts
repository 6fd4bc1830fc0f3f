import {
  AsyncResourceType,
  RESOURCES_FETCHED,
} from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import type { NotificationsAction } from '../notificationActions.ts';

export const notificationsHasMoreReducer = (state = true, action: NotificationsAction): boolean =>
  action.type === RESOURCES_FETCHED && action.resource === AsyncResourceType.notifications
    ? (action.data?.hasMore ?? state)
    : state;
