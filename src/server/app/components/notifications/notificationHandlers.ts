import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { flag, listOf, optional, record, text, time } from '../../parsers.ts';
import { requirePermission } from '../permissions/rights.ts';
import { type ActionHandler, toOwnDevices } from '../socket/actionHandler.ts';

/** The first time counts. */
const handleMark =
  (field: 'viewedTimestamp' | 'observedTimestamp'): ActionHandler =>
  (action, context) => {
    const { notifications, session } = context;
    const [notificationIds, mark] = [listOf(text)(action.notificationIds), { [field]: time(action[field]) }];
    for (const notification of notifications.getByIds(session.userId, notificationIds))
      notifications.save({ ...mark, ...notification });
    return toOwnDevices(context, { notificationIds, ...mark });
  };

export const handleMarkSeen = handleMark('viewedTimestamp');
export const handleMarkObserved = handleMark('observedTimestamp');

export const handleMarkAllSeen: ActionHandler = (action, context) => {
  const { notifications, session } = context;
  const viewedTimestamp = time(action.viewedTimestamp);
  for (const notification of notifications.getUnviewed(session.userId))
    notifications.save({ ...notification, viewedTimestamp });
  return toOwnDevices(context, { viewedTimestamp });
};

const parseViews = record({
  views: listOf(record({ notificationId: text, elementId: text })),
  commentViews: listOf(record({ notificationId: text, commentId: text })),
  timestamp: time,
});

export const handleMarkElementsSeen: ActionHandler = (action, context) => {
  const { notifications, session } = context;
  const fields = parseViews(action);
  const idsByNotification = Map.groupBy(
    [
      ...fields.views.map(({ notificationId, elementId }) => [notificationId, elementId]),
      ...fields.commentViews.map(({ notificationId, commentId }) => [notificationId, commentId]),
    ],
    ([notificationId]) => notificationId,
  );

  for (const notification of notifications.getByIds(session.userId, [...idsByNotification.keys()])) {
    const seenIds = new Set(idsByNotification.get(notification._id)?.map(([, id]) => id));
    const { elementChanges, commentChanges } = notification.details ?? {};
    for (const [id, mark] of Object.entries({ ...elementChanges, ...commentChanges })) {
      if (seenIds.has(id)) mark.seen ??= fields.timestamp;
    }
    notifications.save(notification);
  }
  return toOwnDevices(context, fields);
};

export const handleRemoveNotifications: ActionHandler = (action, context) => {
  const notificationIds = listOf(text)(action.notificationIds);
  for (const id of notificationIds) context.notifications.remove(context.session.userId, id);
  return toOwnDevices(context, { notificationIds });
};

const parsePreferences = record({ boardId: text, preferences: record({ subscribed: optional(flag) }) });

export const handleSetBoardPreferences: ActionHandler = (action, context) => {
  const { boardId, preferences } = parsePreferences(action);
  requirePermission(context.elements, context.holder, boardId, ACCESS_BITS.READ);
  context.notifications.setPreferences(context.session.userId, boardId, preferences);
  return toOwnDevices(context, { boardId, preferences });
};
