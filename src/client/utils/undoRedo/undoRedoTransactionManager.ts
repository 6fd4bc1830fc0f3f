let currentTransactionId = 0;

/** One gesture takes one id and hands it to all its actions, so that one undo reverts them together. */
export const getNewTransactionId = () => ++currentTransactionId;

export const getCurrentTransactionId = () => currentTransactionId;
