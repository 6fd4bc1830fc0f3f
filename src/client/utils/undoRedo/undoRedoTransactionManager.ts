/**
 * Counts on from the time, so that no page has the ids of another. The service knows a step by the window and this id, and
 * a desktop window that is reloaded stays the same one to it.
 */
let currentTransactionId = Date.now();

/** One gesture takes one id and hands it to all its actions, so that one undo reverts them together. */
export const getNewTransactionId = () => ++currentTransactionId;

export const getCurrentTransactionId = () => currentTransactionId;
