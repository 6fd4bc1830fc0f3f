/** The name that is being written. It answers whether it has taken back its own typing, and the undo is done with that. */
export const activePlainText: { meetUndo?: () => boolean } = {};
