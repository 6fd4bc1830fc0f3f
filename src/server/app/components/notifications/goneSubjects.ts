import { difference, pick, uniq } from 'es-toolkit';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { addOrUpdateNotifications, removeNotifications } from '#common/notifications/notificationActions.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { isShareNotification, type Notification } from '#common/notifications/notificationModel.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { getTaskDueDate } from '#common/tasks/taskContent.ts';
import { isStillDue } from '#common/tasks/taskReminders.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext, Stores } from '../../serviceContext.ts';
import { getContainingBoardId, getDescendants } from '../elementChanges/elementWrites.ts';
import type { Activity } from './activity.ts';
import { quoteWithMentions } from './mentions.ts';

const isPresent = ({ elements }: Stores, id: string) => elements.getRow(id)?.state === 'PRESENT';

function withoutGoneComments(stores: Stores, notification: Notification): Notification {
  const { type, details = {} } = notification;
  const ids = Object.keys(details.commentChanges ?? {});
  const kept = ids
    .flatMap((id) => stores.comments.get(id) ?? [])
    .filter(({ comment, isDeleted }) => !isDeleted && isPresent(stores, comment.threadId))
    .map(({ comment }) => comment);
  if (kept.length === ids.length) return notification;

  const commentChanges = Object.fromEntries(kept.map(({ _id }) => [_id, { ...details.commentChanges?.[_id] }]));
  const rest = { ...details, commentChanges, commentThreadIds: uniq(kept.map(({ threadId }) => threadId)) };
  if (type !== NotificationType.COMMENT) return { ...notification, details: rest };
  return {
    ...notification,
    actorIds: uniq(kept.map(({ userId }) => userId).reverse()),
    details: { ...rest, ...quoteWithMentions(kept.at(-1)?.text), commentCount: kept.length },
  };
}

function withoutGoneElements({ elements }: Stores, notification: Notification): Notification {
  const { details = {}, actorIds } = notification;
  const changes = details.elementChanges ?? {};
  const outdated = (details.reminders ?? []).filter(
    (reminder) => !isStillDue(elements.get(reminder.elementId), reminder),
  );
  const presentIds = difference(
    elements.getPresentIds(Object.keys(changes)),
    outdated.map(({ elementId }) => elementId),
  );
  if (presentIds.length === Object.keys(changes).length) return notification;
  const elementChanges = pick(changes, presentIds);

  const isKept = ({ elementId }: { elementId: string }) => elementId in elementChanges;
  const [assignments, reminders] = [details.assignments?.filter(isKept), details.reminders?.filter(isKept)];
  // Whoever has a hand only in what is gone is named no longer.
  const authorIds = presentIds.flatMap((id) => [changes[id]?.modifiedBy, elements.get(id)?.meta?.creator]);
  const goneActorIds = difference(
    Object.values(changes).map(({ modifiedBy }) => modifiedBy),
    authorIds,
  );
  return {
    ...notification,
    actorIds: actorIds?.filter((id) => !goneActorIds.includes(id)),
    details: { ...details, elementChanges, assignments, reminders },
  };
}

const namesSomething = ({ details }: Notification) =>
  Object.keys({ ...details?.elementChanges, ...details?.commentChanges }).length > 0;

/** Leaves out what is deleted or in the trash, and reminders of a date that has been taken back. Answers nothing when the notification has nothing else to say. */
export function withoutGoneSubjects(stores: Stores, notification: Notification) {
  if (notification.type === NotificationType.UNSHARE) return notification;
  if (!isPresent(stores, notification.elementId)) return undefined;

  const rest = withoutGoneComments(stores, withoutGoneElements(stores, notification));
  return rest === notification || namesSomething(rest) || isShareNotification(rest) ? rest : undefined;
}

type Loss = {
  /** Whose notifications may speak of it. */
  boardIds: string[];
  /** The elements that are gone, or the thread of a comment. */
  subjectIds: string[];
};

/** What this activity has taken away, if anything. */
export function findLoss(stores: Stores, activity: Activity): Loss | undefined {
  const { elements } = stores;
  if (activity.kind === 'COMMENT_DELETE') {
    const { threadId } = activity;
    return { boardIds: [getContainingBoardId(elements, threadId)], subjectIds: [threadId] };
  }
  if (activity.kind !== 'EDIT') return undefined;
  const { element, before = element } = activity;
  if (isPresent(stores, element._id)) {
    const isPutOff = getTaskDueDate(before)?.dueDate !== getTaskDueDate(element)?.dueDate;
    return isPutOff
      ? { boardIds: [getContainingBoardId(elements, element._id)], subjectIds: [element._id] }
      : undefined;
  }

  const around = getGoverningBoards(elements.get, before.location?.parentId ?? element._id).slice(0, 1);
  const gone = [element, ...getDescendants(elements, element._id)];
  return {
    boardIds: [...around, ...gone.filter(isBoard)].flatMap((board) => getElementId(board) ?? []),
    subjectIds: gone.map(({ _id }) => _id),
  };
}

export function withdrawGoneSubjects(context: ServiceContext, losses: Loss[]) {
  const { notifications, publisher } = context;
  const [boardIds, subjectIds] = [losses.flatMap((loss) => loss.boardIds), losses.flatMap((loss) => loss.subjectIds)];
  for (const notification of notifications.getAbout(boardIds, subjectIds)) {
    const { _id, userId } = notification;
    const channels = [getPersonalUserChannel(userId)];
    const rest = withoutGoneSubjects(context, notification);
    if (!rest) {
      notifications.remove(userId, _id);
      publisher.publish(channels, removeNotifications({ userId, notificationIds: [_id], sync: false }));
    } else if (rest !== notification) {
      notifications.save(rest);
      publisher.publish(channels, addOrUpdateNotifications({ userId, notifications: [rest] }));
    }
  }
}
