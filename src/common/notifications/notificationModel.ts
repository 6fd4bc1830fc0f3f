import type { ElementType } from '../elements/elementTypes.ts';
import type { MatchRange } from '../utils/getTextParts.ts';
import { type ElementChangeMessage, NotificationType } from './notificationConstants.ts';

/** `seen` is the time at which the receiver saw it. */
type SeenMark = { seen?: number };

export type ElementChangeEntry = SeenMark & {
  elementType?: ElementType;
  message?: ElementChangeMessage;
  modifiedBy?: string;
  /** The title of a board. */
  title?: string;
  /** The elements that were changed under it. */
  children?: ElementChangeEntry[];
};

export type Reminder = {
  elementId: string;
  dueDate: number;
  hasTime: boolean;
  /** In ISO form: the day that counts in place of `dueDate`, wherever the receiver is. */
  dueDay?: string;
  text: string;
};

export type Notification = {
  _id: string;
  type: NotificationType;
  /** The receiver. */
  userId: string;
  /** A board, or empty in a general notice. The elements and comments that are meant stand in `details`. */
  elementId: string;
  timestamp: number;
  actorIds?: string[];
  shareActorId?: string;
  isReply?: boolean;
  viewedTimestamp?: number;
  observedTimestamp?: number;
  details?: {
    /** The board's title at that time, for when it can no longer be loaded. */
    elementTitle?: string;
    /** The link to the board, for a receiver who holds it in no other way. */
    permissionId?: string;
    /** In the notification of a view: the boards above that the receiver can read, top first. */
    ancestorIds?: string[];
    /** In a share reminder: the time of the share. */
    shareTimestamp?: number;
    text?: string;
    mentionRanges?: MatchRange[];
    commentCount?: number;
    assignments?: { elementId: string; text: string }[];
    reminders?: Reminder[];
    emojiCodes?: string[];
    elementChanges?: Record<string, ElementChangeEntry>;
    commentChanges?: Record<string, SeenMark>;
    commentThreadIds?: string[];
  };
};

export const isShareNotification = ({ type }: Notification) =>
  type === NotificationType.SHARE || type === NotificationType.SHARE_REMINDER;
