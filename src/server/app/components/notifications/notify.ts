import { mapValues, union, uniqBy } from 'es-toolkit';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { areNotificationsSimilar } from '#common/notifications/areNotificationsSimilar.ts';
import { getDesktopNotification } from '#common/notifications/desktopNotification.ts';
import { getNotificationBoardUrl } from '#common/notifications/getNotificationBoardUrl.ts';
import { addOrUpdateNotifications } from '#common/notifications/notificationActions.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import { getNotificationMessage } from '#common/notifications/notificationMessage.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getGivenName, wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { createObjectId } from '../ids/idSource.ts';
import { findReadingLinks } from '../permissions/followedLinks.ts';
import { getPermission } from '../permissions/rights.ts';
import { withoutGoneSubjects } from './goneSubjects.ts';
import { quoteTitle } from './mentions.ts';

export type Draft = Omit<Notification, '_id' | 'timestamp'>;

function sendMail({ users, mailer, mailLimits, unsubscribeLinks }: ServiceContext, notification: Notification) {
  const { type, userId, actorIds = [] } = notification;
  // Sharing sends a mail of its own, with the sharer's message.
  const category = type !== NotificationType.SHARE && getNotificationKind(notification)?.category;
  const user = users.get(userId);
  if (!category || !user?.email || user.isInvited || !wantsCommunication(user, 'emailPreferences', category)) return;
  if (actorIds.length > 0 && !mailLimits.takeRoomForNews(userId)) return;

  const names = actorIds.map((id) => users.get(id)?.name?.displayName || 'Someone');
  const { boardTitle, statement, lines } = getNotificationMessage(notification, names, user);
  mailer.send(user.email, {
    subject: `${boardTitle}: ${statement.replace(/:$/, '')}`,
    heading: boardTitle,
    paragraphs: [statement, { lines }],
    button: { label: 'Open the board', path: getNotificationBoardUrl(notification) },
    unsubscribePath: unsubscribeLinks.getPath(user.email, category),
  });
}

function push({ users, pushSender }: ServiceContext, notification: Notification) {
  const { userId, actorIds = [] } = notification;
  const category = getNotificationKind(notification)?.category;
  const user = users.get(userId);
  if (!category || !wantsCommunication(user, 'pushPreferences', category)) return;

  const names = actorIds.map((id) => getGivenName(users.get(id)) || 'Someone');
  pushSender.send(userId, getDesktopNotification(notification, names, user));
}

/** Titles are read as late as this, because a new board gets its own a moment after it is made. */
function withBoardTitles({ elements }: ServiceContext, { elementId, details }: Draft, holder: PermissionHolder) {
  const readTitle = (id: string) =>
    canRead(getPermission(elements, holder, id)) ? (quoteTitle(elements.get(id)) ?? '') : undefined;
  const elementChanges =
    details?.elementChanges &&
    mapValues(details.elementChanges, (change, id) =>
      isBoard(change.elementType) ? { ...change, title: readTitle(id) } : change,
    );
  return { ...details, elementChanges, elementTitle: quoteTitle(elements.get(elementId)) };
}

/** Seen marks stay, but for what has changed again. What was new to the receiver stays new. */
function merge(held: Notification, fresh: Notification): Notification {
  const [a, b] = [held.details ?? {}, fresh.details ?? {}];
  const commentChanges = { ...a.commentChanges, ...b.commentChanges };
  const freshChanges = mapValues(b.elementChanges ?? {}, (change, id) => ({
    ...change,
    message: a.elementChanges?.[id]?.message ?? change.message,
  }));
  const joinTasks = <Task extends { elementId: string }>(older: Task[] = [], newer: Task[] = []) =>
    uniqBy([...newer, ...older], ({ elementId }) => elementId);

  return {
    ...fresh,
    _id: held._id,
    actorIds: fresh.actorIds && union(fresh.actorIds, held.actorIds ?? []),
    details: {
      ...b,
      elementChanges: { ...a.elementChanges, ...freshChanges },
      commentChanges,
      commentCount: b.commentCount && Object.keys(commentChanges).length,
      commentThreadIds: b.commentThreadIds && union(a.commentThreadIds ?? [], b.commentThreadIds),
      emojiCodes: union(a.emojiCodes ?? [], b.emojiCodes ?? []),
      assignments: joinTasks(a.assignments, b.assignments),
      reminders: joinTasks(a.reminders, b.reminders),
    },
  };
}

/** Every notification passes here: nobody hears of their own deeds, or of a board that they may not read. */
export function notify(context: ServiceContext, draft: Draft) {
  const { users, notifications, publisher } = context;
  const { type, userId, elementId, actorIds } = draft;
  if (actorIds?.includes(userId) || !users.get(userId)) return;
  const links = type === NotificationType.UNSHARE ? [] : findReadingLinks(context, userId, elementId);
  if (!links) return;

  // Pages are cut by time, so no two notifications of a user share one.
  const timestamp = Math.max(Date.now(), notifications.getLatestTime(userId) + 1);
  const details = { ...withBoardTitles(context, draft, { userId, links }), permissionId: links[0]?.id };
  const fresh = withoutGoneSubjects(context, { ...draft, _id: createObjectId(), timestamp, details });
  if (!fresh) return;

  const held = notifications.getUnviewedOf(userId, elementId).find((other) => areNotificationsSimilar(other, fresh));
  const notification = held ? merge(held, fresh) : fresh;

  notifications.save(notification);
  sendMail(context, fresh);
  push(context, notification);
  publisher.publish(
    [getPersonalUserChannel(userId)],
    addOrUpdateNotifications({ userId, notifications: [notification] }),
  );
}
