import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { addOrUpdateNotifications, removeNotifications } from '#common/notifications/notificationActions.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { getTaskDueDate } from '#common/tasks/taskContent.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext, Stores } from '../../serviceContext.ts';
import { getContainingBoardId, getDescendants } from '../elementChanges/elementWrites.ts';
import type { Activity } from './activity.ts';
import { toReadable } from './readable.ts';

const isPresent = ({ elements }: Stores, id: string) => elements.getRow(id)?.state === 'PRESENT';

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
  // What speaks of anything on a board that is gone belongs to that board.
  const goneBoardIds = elements.getBoardIdsWithin(element._id);
  const onBoard = isBoard(element) ? [] : getDescendants(elements, element._id, (each) => !isBoard(each));
  return {
    boardIds: [...around.flatMap((board) => getElementId(board) ?? []), ...goneBoardIds],
    subjectIds: [element._id, ...onBoard.map(({ _id }) => _id), ...goneBoardIds],
  };
}

/** Rewrites what speaks of the losses. Whoever may no longer read the rest loses all of it, and learns nothing new. */
export function withdrawGoneSubjects(context: ServiceContext, losses: Loss[]) {
  const { notifications, publisher } = context;
  const [boardIds, subjectIds] = [losses.flatMap((loss) => loss.boardIds), losses.flatMap((loss) => loss.subjectIds)];
  for (const notification of notifications.getAbout(boardIds, subjectIds)) {
    const { _id, userId } = notification;
    const channels = [getPersonalUserChannel(userId)];
    const rest = toReadable(context, notification);
    if (!rest) {
      notifications.remove(userId, _id);
      publisher.publish(channels, removeNotifications({ userId, notificationIds: [_id], sync: false }));
    } else if (JSON.stringify(rest) !== JSON.stringify(notification)) {
      notifications.save(rest);
      publisher.publish(channels, addOrUpdateNotifications({ userId, notifications: [rest] }));
    }
  }
}
