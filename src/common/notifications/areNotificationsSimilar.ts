import { getNotificationKind } from './notificationKinds.ts';
import { getNotificationType } from './notificationPropertyUtils.ts';

/** Whether the two say the same thing, so that one can stand for both. */
export const areNotificationsSimilar = (a: unknown, b: unknown) =>
  getNotificationType(a) === getNotificationType(b) && !!getNotificationKind(a)?.isSimilar?.(a, b);
