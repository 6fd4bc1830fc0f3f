export const START_OPERATION = 'START_OPERATION';
export const END_OPERATION = 'END_OPERATION';

/** The transaction id of changes that are never recorded for undo. */
export const IGNORE_UNDO_REDO_TRANSACTION_ID = -1;

export const UNDO_START = 'UNDO_START';
export const REDO_START = 'REDO_START';
export const UNDO_REDO_FINISH = 'UNDO_REDO_FINISH';
export const UNDO_REDO_REMOVE_TRANSACTION = 'UNDO_REDO_REMOVE_TRANSACTION';

export const UNDO_NOTICE_SHOW = 'UNDO_NOTICE_SHOW';

/** Why an undo or redo has done nothing, or less than it was to do. */
export const UndoNotice = {
  OVERTAKEN: 'It has been changed since, so it stays as it is',
  IN_USE: 'Somebody is working on it, so it stays as it is',
  SHARED: 'Others have a part in it, so it stays on the board',
  KEPT_HERE: 'Only the owner and people added as editors can move it there',
  GONE: 'It is no longer there, so nothing has changed',
  FORBIDDEN: 'You can no longer edit it, so it stays as it is',
  UNFINISHED: 'It is still being copied, so it cannot be undone yet',
  TEMPLATE: 'Using a template cannot be undone. Undo again to take back what you did before it',
  PASTED_ELSEWHERE: 'It was pasted in another tab, and can be taken back there',
  OUT_OF_REACH: 'That takes a connection: it lies on a board that is not on this device',
} as const;
export type UndoNotice = (typeof UndoNotice)[keyof typeof UndoNotice];

export const UNDO_STACK_LIMIT = 500;
/** The steps that are kept when the limit is passed. */
export const UNDO_STACK_SLICE_SIZE = 400;
