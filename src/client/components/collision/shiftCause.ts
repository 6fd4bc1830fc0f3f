// A shift is undone together with what caused it. That is either a change which has just been dispatched,
// or typing, which the editor only saves later.
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import { ELEMENT_SET_TYPE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { afterDrawing } from './afterDrawing.ts';

export const HEIGHT_CHANGING_TYPES = new Set([
  ELEMENT_UPDATE,
  ELEMENT_SET_TYPE,
  COMMENTS_ADD,
  COMMENTS_UPDATE,
  COMMENTS_DELETE,
]);

type RecentChange = {
  transactionId?: number;
  /** Nobody else sees it, and so neither what it shifts. */
  isLocal?: boolean;
  /** An element that was slipped in under another one. */
  insertedId?: string;
};

let recentChange: RecentChange | undefined;
let cancelForgetting: (() => void) | undefined;
let unsavedTyping: { elementId: string; transactionId: number } | undefined;

export function noteChange(change: RecentChange) {
  cancelForgetting?.();
  recentChange = { ...recentChange, ...change };
  cancelForgetting = afterDrawing(() => {
    recentChange = undefined;
  });
}

export const getRecentChange = () => recentChange;

export function getTypingTransactionId(elementId: string) {
  if (unsavedTyping?.elementId !== elementId) unsavedTyping = { elementId, transactionId: getNewTransactionId() };
  return unsavedTyping.transactionId;
}

/** For the save of a text: the transaction of the shifts that typing it has caused, if there were any. */
export function takeTypingTransactionId(elementId: string) {
  if (unsavedTyping?.elementId !== elementId) return undefined;
  const { transactionId } = unsavedTyping;
  unsavedTyping = undefined;
  return transactionId;
}
