export type UserName = { displayName?: string; givenName?: string; familyName?: string };

export type UserRecord = {
  _id: string;
  email?: string;
  name?: UserName;
  role?: string;
  isGuest?: boolean;
  flags?: Record<string, boolean>;
  experiments?: string[];
  settings?: Record<string, unknown>;
  lastViewedBoard?: string;
  rootBoardId?: string;
  quickNotesRootId?: string;
  templateRootId?: string;
  sharedRootId?: string;
  archiveRootId?: string;
  favouriteBoardsRootId?: string;
  /** Issued anew with every answer that holds the user's own record. */
  clientId?: string;
  clientTick?: number;
};
