import type { ElementImage } from '../elements/elementModel.ts';
import type { UserOnlineStatus, UserRole } from './userConstants.ts';

type UserName = { displayName?: string; givenName?: string; familyName?: string };

export type UserImage = ElementImage & { small?: string };

export type UserSettings = {
  showGrid?: boolean;
  pushCards?: boolean;
  languagePreference?: string;
  currencyPreference?: string;
  enableUndoRedoButtons?: boolean;
  enableUndoRedoButtonsForIpad?: boolean;
  enableTemplatePicker?: boolean;
  enableFeatureSuggestion?: boolean;
  enableDrawingInkEffect?: boolean;
  enableDoubleClickToCreateNotes?: boolean;
  enableAnonymousViewing?: boolean;
  disableSerifHeadings?: boolean;
  preferredColorDisplay?: string;
  reactionsSkinTone?: string;
  /** How often each emoji was picked, by its code without a skin tone. */
  reactionsRecent?: Record<string, number>;
  /** Whether the toolbar offers a tool directly, by its key. The phone and tablet apps have their own choice. */
  primaryTools?: Record<string, boolean>;
  primaryToolsTouch?: Record<string, boolean>;
  /** Masks of the `COMMUNICATION_PREFERENCES` that are on. */
  emailPreferences?: number;
  pushPreferences?: number;
};

export type UserPresence = {
  onlineStatus?: UserOnlineStatus;
  currentBoardId?: string | null;
  /** When the user was last seen doing something. */
  timestamp?: number | null;
  /** The ids, comma-joined. */
  selectedElementIds?: string | null;
};

/** What other people may know of a user. */
export type UserProfile = UserPresence & {
  _id: string;
  email?: string;
  name?: UserName;
  image?: UserImage | null;
  isRegistered?: boolean;
  /** Whether the user was invited by e-mail and has not registered yet. */
  isInvited?: boolean;
  /** The offset in minutes, as `Date.getTimezoneOffset` gives it. */
  timezoneOffset?: number;
  /** The number of boards shared with whoever asked for the record. */
  shareCount?: number;
};

export type UserRecord = UserProfile & {
  role?: UserRole;
  isGuest?: boolean;
  isEmailVerified?: boolean;
  /** Takes the place of `email` once it is verified. */
  newEmail?: string | null;
  hasPassword?: boolean;
  /** This user's own switches, by experiment id. They win over `experiments`. */
  flags?: Record<string, boolean>;
  experiments?: string[];
  settings?: UserSettings;
  /** A mask of the `ONBOARDING_EDUCATION_CODES` that the user has seen. */
  education?: number;
  onboarding?: string | null;
  segments?: unknown[];
  userSegment?: string | null;
  lastViewedBoard?: string;
  lastAccessDate?: number;
  lastCheckedNotifications?: number;
  lastCheckedQuickNotes?: number;
  rootBoardId?: string;
  quickNotesRootId?: string;
  /** The token that proves the user to the consent service. */
  oneTrustToken?: string;
  templateRootId?: string;
  sharedRootId?: string;
  archiveRootId?: string;
  favouriteBoardsRootId?: string;
  googleScopes?: string[];
  usedPlatforms?: string[];
  /** The client id, issued anew with every answer that holds the user's own record. */
  clientId?: string;
  clientTick?: number;
};

export type UserChanges = Partial<Omit<UserRecord, '_id'>>;

/** One user's visits to one board. A guest has a `deviceId` instead of a `userId`. */
export type UserNavigation = {
  elementId: string;
  userId?: string;
  deviceId?: string;
  permissionId?: string | null;
  lastView: number;
  lastEdit?: number | null;
  viewCount?: number;
};
