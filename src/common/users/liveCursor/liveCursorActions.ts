import { CURSOR_REMOVE, CURSOR_UPDATE, type LiveCursor } from './liveCursorConstants.ts';

export const updateCursor = (fields: LiveCursor & { userId: string }) =>
  ({ type: CURSOR_UPDATE, ...fields, sync: true }) as const;

/** The service sends this for a client that has left. A client never sends it. */
export const removeCursor = ({ userId }: { userId: string }) =>
  ({ type: CURSOR_REMOVE, userId, remote: true }) as const;

export type LiveCursorAction = ReturnType<typeof updateCursor | typeof removeCursor>;
