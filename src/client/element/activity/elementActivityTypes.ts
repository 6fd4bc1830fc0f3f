export const ELEMENT_ACTIVITY_TYPES = {
  SHARE: 'SHARE',
  ADD: 'ADD',
  UPDATE: 'UPDATE',
  COMPLETE: 'COMPLETE',
  MENTION: 'MENTION',
  COMMENT: 'COMMENT',
  /** The sum of several activities. */
  CHANGE: 'CHANGE',
  REACTION: 'REACTION',
} as const;
export type ElementActivityType = keyof typeof ELEMENT_ACTIVITY_TYPES;

export const ELEMENT_INDICATOR_TYPES = { FILTER: 'filter', UNSEEN_CHANGES: 'unseen_changes' } as const;
export type ElementIndicatorType = (typeof ELEMENT_INDICATOR_TYPES)[keyof typeof ELEMENT_INDICATOR_TYPES];

export type ElementActivityEntry = {
  type: ElementActivityType;
  actorIds: string[];
  /** The time of the latest activity. */
  timestamp: number;
  notificationIds: string[];
  changeCount?: number;
  isReply?: boolean;
  /** Whether this is several activities on one element, merged. */
  isElementChange?: boolean;
};

/** The activity by the id of an element, a comment or a board. */
export type ElementActivityMap = Record<string, ElementActivityEntry>;
