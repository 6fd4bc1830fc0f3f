import { MINUTE } from '../utils/timeUtil.ts';

export const USER_UPDATE = 'USER_UPDATE';
export const USER_SET = 'USER_SET';
export const USER_NAVIGATE = 'USER_NAVIGATE';
export const USER_GUEST_NAVIGATE = 'USER_GUEST_NAVIGATE';
export const USER_ENABLE_EXPERIMENT = 'USER_ENABLE_EXPERIMENT';
export const USER_NOTIFICATIONS_CHECKED = 'USER_NOTIFICATIONS_CHECKED';
export const USER_QUICK_NOTES_CHECKED = 'USER_QUICK_NOTES_CHECKED';
export const USER_CONNECT = 'USER_CONNECT';
export const USER_DISCONNECT = 'USER_DISCONNECT';
export const USER_MARK_AS_DISCONNECTED = 'USER_MARK_AS_DISCONNECTED';
export const USER_ACTIVITY_HEARTBEAT = 'USER_ACTIVITY_HEARTBEAT';

export const USER_ONLINE_STATUSES = { CONNECTED: 'CONNECTED', DISCONNECTED: 'DISCONNECTED' } as const;
export type UserOnlineStatus = keyof typeof USER_ONLINE_STATUSES;

export const USER_ROLES = { USER: 'USER', STAFF: 'STAFF', ADMIN: 'ADMIN' } as const;
export type UserRole = keyof typeof USER_ROLES;

/** An online user who has done nothing for this long counts as idle. */
export const USER_IDLE_TIME = 5 * MINUTE;

/** The sizes are in pixels at the large grid size. */
export const AVATAR_SIZES = { SMALL: 20, REGULAR_SMALL: 24, REGULAR: 32, LARGE: 64, EXTRA_LARGE: 96 } as const;

export const REGISTRATION_ENTRY_POINTS = {
  PUBLIC_EDIT_REGISTRATION: 'PUBLIC_EDIT_REGISTRATION',
  PUBLISHED_REGISTRATION: 'PUBLISHED_REGISTRATION',
  UTM_REGISTRATION: 'UTM_REGISTRATION',
} as const;

export const REGISTRATION_AVENUES = { BOARD_INVITE: 'BOARD_INVITE' } as const;

export const SIGN_IN_PROVIDERS = { GOOGLE: 'google', APPLE: 'apple' } as const;

export const COMMUNICATION_PREFERENCES = {
  PRODUCT_UPDATES: 1,
  ACTIVITY_DIGEST: 2,
  SHARED_BOARDS: 4,
  MENTIONS: 8,
  COMMENTS: 16,
  ASSIGNMENTS: 32,
  REMINDERS: 64,
} as const;

export const ALL_COMMUNICATION = Object.values<number>(COMMUNICATION_PREFERENCES).reduce((all, bit) => all | bit);

/** The creator of seeded content, which does not count as a user's own. */
export const SYSTEM_USER_ID = '000000000000000000000001';

/** The fields that users may change in their own record. */
export const USER_EDITABLE_FIELDS = [
  'name',
  'image',
  'settings',
  'education',
  'onboarding',
  'segments',
  'userSegment',
  'timezoneOffset',
  'lastCheckedNotifications',
  'lastCheckedQuickNotes',
] as const;
