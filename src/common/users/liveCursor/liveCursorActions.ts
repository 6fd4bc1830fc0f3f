import { CURSOR_REMOVE, CURSOR_UPDATE, type LiveCursor } from './liveCursorConstants.ts';

export const updateCursor = (fields: LiveCursor & { userId: string }) =>
  ({ type: CURSOR_UPDATE, ...fields, sync: true }) as const;

/** Never sent by a client: the service says it for one that has left. */
export const removeCursor = ({ userId }: { userId: string }) =>
  ({ type: CURSOR_REMOVE, userId, remote: true }) as const;

export type LiveCursorAction = ReturnType<typeof updateCursor | typeof removeCursor>;
