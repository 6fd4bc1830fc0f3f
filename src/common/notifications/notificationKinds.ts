import { isEqual } from 'es-toolkit';
import { COMMUNICATION_PREFERENCES } from '../users/userConstants.ts';
import type { NotificationType } from './notificationConstants.ts';
import {
  getNotificationCommentThreadIds,
  getNotificationElementId,
  getNotificationType,
  getNotificationUserId,
  isNotificationReply,
} from './notificationPropertyUtils.ts';

/** What must be known of a kind of notification beside its words. */
type NotificationKind = {
  /** The setting that switches whether it is also told outside the application; null for what never is. */
  category: number | null;
  /** The mark of what it names on the board; null if there is none, and opening the board is enough to have seen it. */
  marks: 'SHARE' | 'UPDATE' | 'MENTION' | 'COMMENT' | 'REACTION' | null;
  /** Whether one can stand for both; null if each is told by itself. */
  isSimilar: ((a: unknown, b: unknown) => boolean) | null;
  /** Whether it is dropped when its receiver has the board in view, and sees it happen. */
  isFiltered: boolean;
};

const areUserIdAndElementIdEqual = (a: unknown, b: unknown) =>
  getNotificationUserId(a) === getNotificationUserId(b) && getNotificationElementId(a) === getNotificationElementId(b);

/** Replies are told for each thread, so that each keeps its way there. */
const areCommentNotificationsMergeable = (a: unknown, b: unknown) =>
  areUserIdAndElementIdEqual(a, b) &&
  ((!isNotificationReply(a) && !isNotificationReply(b)) ||
    isEqual(getNotificationCommentThreadIds(a), getNotificationCommentThreadIds(b)));

const { SHARED_BOARDS, MENTIONS, COMMENTS, ASSIGNMENTS, REMINDERS } = COMMUNICATION_PREFERENCES;

const KINDS: Record<NotificationType, NotificationKind> = {
  COMMENT: { category: COMMENTS, marks: 'COMMENT', isSimilar: areCommentNotificationsMergeable, isFiltered: true },
  MENTION: { category: MENTIONS, marks: 'MENTION', isSimilar: null, isFiltered: false },
  ASSIGNMENT: { category: ASSIGNMENTS, marks: 'UPDATE', isSimilar: areUserIdAndElementIdEqual, isFiltered: false },
  REACTION: { category: null, marks: 'REACTION', isSimilar: areUserIdAndElementIdEqual, isFiltered: false },
  SHARE: { category: SHARED_BOARDS, marks: 'SHARE', isSimilar: null, isFiltered: false },
  SHARE_REMINDER: { category: SHARED_BOARDS, marks: 'SHARE', isSimilar: areUserIdAndElementIdEqual, isFiltered: false },
  UNSHARE: { category: null, marks: null, isSimilar: null, isFiltered: false },
  BOARD_VIEW: { category: null, marks: null, isSimilar: areUserIdAndElementIdEqual, isFiltered: true },
  BOARD_UPDATE: { category: null, marks: 'UPDATE', isSimilar: areUserIdAndElementIdEqual, isFiltered: true },
  BOARD_TASKS_UPDATE: { category: null, marks: 'UPDATE', isSimilar: areUserIdAndElementIdEqual, isFiltered: true },
  BOARD_TASKS_REMINDER: { category: REMINDERS, marks: null, isSimilar: areUserIdAndElementIdEqual, isFiltered: false },
  NEW_TEMPLATE: { category: null, marks: null, isSimilar: null, isFiltered: false },
};

/** Answers nothing for a kind that a newer service has sent to an older window. */
export const getNotificationKind = (notification: unknown): NotificationKind | undefined =>
  KINDS[getNotificationType(notification) as NotificationType];
