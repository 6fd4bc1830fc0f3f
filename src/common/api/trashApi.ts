import type { ElementsResponse } from './elementsApi.ts';

export const TRASH_ROUTE = 'users/me/trash';

export type TrashQuery = {
  /** The `earliestTimestamp` of the page before. */
  before?: number;
  'other-users': boolean;
};

/** `elements` also holds what lies in the trashed columns and lists. */
export type TrashResponse = Pick<ElementsResponse, 'elements' | 'comments'> & {
  hasMore: boolean;
  hasOlderTrash: boolean;
  earliestTimestamp?: number;
};
