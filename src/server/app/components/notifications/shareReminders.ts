import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Stores } from '../../serviceContext.ts';
import type { Draft } from './notify.ts';

function isChangedAndUnopened({ history }: Stores, { userId, elementId, timestamp }: Notification) {
  const visits = history.getVisits(elementId);
  const isOpened = visits.some((visit) => visit.userId === userId && (visit.lastView ?? 0) >= timestamp);
  return !isOpened && visits.some(({ lastEdit }) => (lastEdit ?? 0) > timestamp);
}

function getSharersChanges({ notifications }: Stores, { userId, elementId, shareActorId }: Notification) {
  const changes = notifications
    .getUnviewedOf(userId, elementId)
    .filter(({ type }) => type === NotificationType.BOARD_UPDATE)
    .flatMap(({ details }) => Object.entries(details?.elementChanges ?? {}));
  return Object.fromEntries(changes.filter(([, { modifiedBy }]) => modifiedBy === shareActorId));
}

/** One for each board that was shared over a day ago and has changed since, unseen. */
export const getDueShareReminders = (stores: Stores): Draft[] =>
  stores.notifications
    .getUnremindedShares(Date.now() - DAY)
    .filter((share) => isChangedAndUnopened(stores, share))
    .map((share) => {
      const { userId, elementId, actorIds, shareActorId } = share;
      const details = { shareTimestamp: share.timestamp, elementChanges: getSharersChanges(stores, share) };
      return { type: NotificationType.SHARE_REMINDER, userId, elementId, actorIds, shareActorId, details };
    });
