import type { ElementsResponse } from './elementsApi.ts';

export const TRASH_ROUTE = 'users/me/trash';

/** This route answers what "Empty trash" would take from under somebody's shortcuts. */
export const TRASH_SHORTCUT_TARGETS_ROUTE = `${TRASH_ROUTE}/shortcut-targets`;

export type ShortcutTargetsResponse = { boards: { id: string; title: string }[] };

export type TrashQuery = {
  /** The `earliestTimestamp` of the page before. */
  before?: number;
  'other-users': boolean;
  /** Answers only what holds this text. */
  query?: string;
};

/** `elements` also holds what lies in the trashed columns and lists. */
export type TrashResponse = Pick<ElementsResponse, 'elements' | 'comments'> & {
  hasMore: boolean;
  hasOlderTrash: boolean;
  earliestTimestamp?: number;
};
