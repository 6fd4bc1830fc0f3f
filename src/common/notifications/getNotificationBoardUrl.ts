import { FILTER_IDS_QUERY_KEY } from '../boards/boardConstants.ts';
import { getBoardUrl } from '../permissions/urlPermissionUtils.ts';
import type { Notification } from './notificationModel.ts';
import { getNotificationCommentThreadIds, getNotificationPermissionId } from './notificationPropertyUtils.ts';

/** More elements than these are better looked for on the board, where each has its mark. */
const MAX_FOCUSED_ELEMENTS = 10;

function getNamedElementIds(notification: Notification) {
  const threadIds = getNotificationCommentThreadIds(notification);
  const ids = threadIds.length > 0 ? threadIds : Object.keys(notification.details?.elementChanges ?? {});
  return ids.length <= MAX_FOCUSED_ELEMENTS ? ids.filter((id) => id !== notification.elementId) : [];
}

/** Leads to the board with what the notification names selected and in view. */
export function getNotificationBoardUrl(notification: Notification) {
  const url = getBoardUrl({ boardId: notification.elementId, permissionId: getNotificationPermissionId(notification) });
  const ids = getNamedElementIds(notification);
  if (ids.length === 0) return url;
  return `${url}${url.includes('?') ? '&' : '?'}${FILTER_IDS_QUERY_KEY}=${ids.join()}`;
}
