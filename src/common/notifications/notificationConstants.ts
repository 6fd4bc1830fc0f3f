/*
 * Holds the fixed values by which notifications are told apart and handled: their kinds, the kinds
 * of change to an element, the action types and the thresholds for moves. The sets of strings are
 * declared `as const` and union types are derived from them, so a new entry widens its type
 * without a second edit. A constant and its type can share a name, because TypeScript keeps values
 * and types apart.
 */
import { getKeysWith } from '../elements/contentFields.ts';

/**
 * Worked out once when the module loads, from the `isNews` mark of the content fields.
 */
export const MEANINGFUL_CHANGE_KEYS = getKeysWith('isNews', true);

/** The threshold is in places of the list. */
export const INBOX_MOVE_THRESHOLD = 1;
/** The threshold is in square grid units. */
export const MOVE_DISTANCE_SQUARED_THRESHOLD = 100;

export const NOTIFICATIONS_ADD_OR_UPDATE = 'NOTIFICATIONS_ADD_OR_UPDATE';
export const NOTIFICATIONS_REMOVE = 'NOTIFICATIONS_REMOVE';
export const NOTIFICATIONS_MARK_ELEMENTS_SEEN = 'NOTIFICATIONS_MARK_ELEMENTS_SEEN';
export const NOTIFICATIONS_MARK_SEEN = 'NOTIFICATIONS_MARK_SEEN';
export const NOTIFICATIONS_MARK_OBSERVED = 'NOTIFICATIONS_MARK_OBSERVED';
export const NOTIFICATIONS_MARK_ALL_SEEN = 'NOTIFICATIONS_MARK_ALL_SEEN';
export const BOARD_NOTIFICATION_PREFERENCES_SET = 'BOARD_NOTIFICATION_PREFERENCES_SET';
export const BOARD_NOTIFICATION_PREFERENCES_LOAD = 'BOARD_NOTIFICATION_PREFERENCES_LOAD';

/**
 * Keys and values are the same text, so a plain 'COMMENT' fits the type too. A `Record` over the
 * type stops compiling until a new kind has its entry.
 */
export const NotificationType = {
  COMMENT: 'COMMENT',
  MENTION: 'MENTION',
  ASSIGNMENT: 'ASSIGNMENT',
  REACTION: 'REACTION',
  SHARE: 'SHARE',
  UNSHARE: 'UNSHARE',
  SHARE_REMINDER: 'SHARE_REMINDER',
  BOARD_VIEW: 'BOARD_VIEW',
  BOARD_UPDATE: 'BOARD_UPDATE',
  BOARD_TASKS_UPDATE: 'BOARD_TASKS_UPDATE',
  BOARD_TASKS_REMINDER: 'BOARD_TASKS_REMINDER',
  NEW_TEMPLATE: 'NEW_TEMPLATE',
} as const;
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType];

export const NOTIFICATION_GROUP_TYPES = { ELEMENT: 'ELEMENT', TEMPLATE: 'TEMPLATE', GENERAL: 'GENERAL' } as const;
export type NotificationGroupType = keyof typeof NOTIFICATION_GROUP_TYPES;

export const ElementChangeMessage = { CREATED: 'CREATED', UPDATED: 'UPDATED', VIEWED: 'VIEWED' } as const;
export type ElementChangeMessage = (typeof ElementChangeMessage)[keyof typeof ElementChangeMessage];
