export const CURSOR_UPDATE = 'CURSOR_UPDATE';
export const CURSOR_REMOVE = 'CURSOR_REMOVE';

export const CURSOR_TYPES = { POINTER: 'pointer', PEN: 'pen', ERASER: 'eraser' } as const;
export type CursorType = (typeof CURSOR_TYPES)[keyof typeof CURSOR_TYPES];

export const CURSOR_STATUS = { SHOW: 'SHOW', HIDE: 'HIDE' } as const;
export type CursorStatus = keyof typeof CURSOR_STATUS;

/** The position is in grid units on the board's plane. A message carries only some of the fields. */
export type LiveCursor = { x?: number; y?: number; status?: CursorStatus; cursorType?: CursorType };
