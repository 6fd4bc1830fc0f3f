export const START_OPERATION = 'START_OPERATION';
export const END_OPERATION = 'END_OPERATION';

/** The transaction id of changes that are never recorded for undo. */
export const IGNORE_UNDO_REDO_TRANSACTION_ID = -1;
