import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';

const { PRODUCT_UPDATES, ACTIVITY_DIGEST, SHARED_BOARDS, MENTIONS, COMMENTS, ASSIGNMENTS, REMINDERS } =
  COMMUNICATION_PREFERENCES;

export type CommunicationCategory = { value: number; label: string; isMailOnly?: boolean };

export const REAL_TIME_COMMS_PREFERENCES: readonly CommunicationCategory[] = [
  { value: SHARED_BOARDS, label: 'Invites you to a new board' },
  { value: MENTIONS, label: 'Mentions you by name' },
  { value: ASSIGNMENTS, label: 'Assigns a task to you' },
  { value: COMMENTS, label: 'Adds a comment to a board you share' },
];

export const DELAYED_COMMS_PREFERENCES: readonly CommunicationCategory[] = [
  { value: REMINDERS, label: 'Reminders for tasks' },
  { value: ACTIVITY_DIGEST, label: 'A daily summary of changes in boards you share', isMailOnly: true },
  { value: PRODUCT_UPDATES, label: 'Feature announcements, tips & product news', isMailOnly: true },
];

/** The mails that a link can end. A link for any other category leads to the notification settings. */
export const EMAIL_PREFERENCE_UNSUBSCRIBE_DESCRIPTIONS: Partial<Record<number, string>> = {
  [ACTIVITY_DIGEST]: 'daily summaries of changes to boards you share',
  [SHARED_BOARDS]: 'alerts when someone shares a board with you',
  [MENTIONS]: 'alerts when someone mentions you in a board',
  [ASSIGNMENTS]: 'alerts when someone assigns a task to you',
  [REMINDERS]: 'reminders for tasks',
  [PRODUCT_UPDATES]: 'feature announcements, tips and product news',
};
