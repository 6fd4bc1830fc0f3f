import { difference, memoize, union, uniqBy } from 'es-toolkit';
import { areNotificationsSimilar } from '#common/notifications/areNotificationsSimilar.ts';
import { getDesktopNotification } from '#common/notifications/desktopNotification.ts';
import { getNotificationBoardUrl } from '#common/notifications/getNotificationBoardUrl.ts';
import { addOrUpdateNotifications } from '#common/notifications/notificationActions.ts';
import { ElementChangeMessage, NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import { getNotificationMessage } from '#common/notifications/notificationMessage.ts';
import type { ElementChangeEntry, Notification } from '#common/notifications/notificationModel.ts';
import { getGivenName, wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { createObjectId } from '../ids/idSource.ts';
import { toReadable } from './readable.ts';

export type Draft = Omit<Notification, '_id' | 'timestamp'>;

/** Whoever is there sees these for themselves, and several of them are mailed together. */
const MAILED_LATER: NotificationType[] = [
  NotificationType.COMMENT,
  NotificationType.MENTION,
  NotificationType.ASSIGNMENT,
];

/** What of the notification there is room for in its receiver's mailbox. */
function takeRoom({ elements, mailLimits }: ServiceContext, notification: Notification): Notification | undefined {
  const { type, userId, details } = notification;
  if (type !== NotificationType.BOARD_TASKS_REMINDER)
    return mailLimits.takeRoomForNews(userId) ? notification : undefined;

  const hasRoom = memoize((editorId: string) => mailLimits.takeRoomForReminder(userId, editorId));
  const reminders = details?.reminders?.filter(({ elementId }) =>
    hasRoom(elements.get(elementId)?.meta?.modifiedBy ?? userId),
  );
  return reminders?.length ? { ...notification, details: { ...details, reminders } } : undefined;
}

export function sendMail(context: ServiceContext, notification: Notification) {
  const { users, mailer, unsubscribeLinks } = context;
  const { type, userId, actorIds = [] } = notification;
  // Sharing sends a mail of its own, with the sharer's message.
  const category = type !== NotificationType.SHARE && getNotificationKind(notification)?.category;
  const user = users.get(userId);
  if (!category || !user?.email || user.isInvited || !wantsCommunication(user, 'emailPreferences', category)) return;
  const mailed = takeRoom(context, notification);
  if (!mailed) return;

  const names = actorIds.map((id) => users.get(id)?.name?.displayName || 'Someone');
  const { boardTitle, statement, lines } = getNotificationMessage(mailed, names, user);
  mailer.send(user.email, {
    subject: `${boardTitle}: ${statement.replace(/:$/, '')}`,
    heading: boardTitle,
    paragraphs: [statement, { lines }],
    button: { label: 'Open the board', path: getNotificationBoardUrl(notification) },
    unsubscribePath: unsubscribeLinks.getPath(user.email, category),
  });
}

function isPushed({ users }: ServiceContext, notification: Notification) {
  const category = getNotificationKind(notification)?.category;
  return !!category && wantsCommunication(users.get(notification.userId), 'pushPreferences', category);
}

/** Pushes the notification as it is by now, unless it has been seen or taken back. */
export function push({ notifications, users, pushSender }: ServiceContext, { _id, userId }: Notification) {
  const [notification] = notifications.getByIds(userId, [_id]);
  if (!notification || notification.viewedTimestamp) return;

  const { actorIds = [] } = notification;
  const names = actorIds.map((id) => getGivenName(users.get(id)) || 'Someone');
  pushSender.send(userId, getDesktopNotification(notification, names, users.get(userId)));
}

const getAuthorIds = (changes: Record<string, ElementChangeEntry> = {}) =>
  Object.values(changes).flatMap(({ modifiedBy }) => modifiedBy ?? []);

/** Until it is seen, what somebody has added is told as theirs, whoever has changed it since. */
const isNew = ({ message, seen }: ElementChangeEntry) => message === ElementChangeMessage.CREATED && !seen;

/** Seen marks stay, but for what has changed again. */
export function mergeNotifications(held: Notification, fresh: Notification): Notification {
  const [a, b] = [held.details ?? {}, fresh.details ?? {}];
  const commentChanges = { ...a.commentChanges, ...b.commentChanges };
  const elementChanges = { ...a.elementChanges, ...b.elementChanges };
  for (const [id, change] of Object.entries(a.elementChanges ?? {})) if (isNew(change)) elementChanges[id] = change;
  const unnamedIds = difference(getAuthorIds(b.elementChanges), getAuthorIds(elementChanges));
  const joinTasks = <Task extends { elementId: string }>(older: Task[] = [], newer: Task[] = []) =>
    uniqBy([...newer, ...older], ({ elementId }) => elementId);

  return {
    ...fresh,
    _id: held._id,
    actorIds: fresh.actorIds && union(difference(fresh.actorIds, unnamedIds), held.actorIds ?? []),
    details: {
      ...b,
      elementChanges,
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
export function notify(context: ServiceContext, draft: Draft, pushInTime: (notification: Notification) => void) {
  const { users, notifications, publisher } = context;
  const { type, userId, elementId, actorIds } = draft;
  if (actorIds?.includes(userId) || !users.get(userId)) return;

  // Pages are cut by time, so no two notifications of a user share one.
  const timestamp = Math.max(Date.now(), notifications.getLatestTime(userId) + 1);
  const fresh = toReadable(context, { ...draft, _id: createObjectId(), timestamp });
  if (!fresh) return;

  const held = notifications.getUnviewedOf(userId, elementId).find((other) => areNotificationsSimilar(other, fresh));
  const notification = held ? mergeNotifications(held, fresh) : fresh;

  notifications.save(notification);
  if (MAILED_LATER.includes(type)) notifications.keepForMail(fresh);
  else sendMail(context, fresh);
  if (isPushed(context, notification)) pushInTime(notification);
  publisher.publish(
    [getPersonalUserChannel(userId)],
    addOrUpdateNotifications({ userId, notifications: [notification] }),
  );
}
