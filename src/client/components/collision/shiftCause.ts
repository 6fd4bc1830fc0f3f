// A shift is undone together with what caused it. That is either a change which has just been dispatched,
// or typing, which the editor only saves later.
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import type { ElementDiffUpdateAction, ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE, ELEMENT_SET_TYPE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { hasVersionableProperties } from '#common/elements/utils/elementVersionUtils.ts';
import { ATTACHMENT_SET_DATA } from '../../element/attachments/attachmentActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getPendingViews } from '../../routing/pendingViews.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getUndoRedoState } from '../../utils/undoRedo/undoRedoSelector.ts';
import type { UndoPair } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { getNewTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import { afterDrawing } from './afterDrawing.ts';

export const HEIGHT_CHANGING_TYPES = new Set([
  ELEMENT_UPDATE,
  ELEMENT_SET_TYPE,
  COMMENTS_ADD,
  COMMENTS_UPDATE,
  COMMENTS_DELETE,
  ATTACHMENT_SET_DATA,
]);

type RecentChange = {
  transactionId?: number;
  /** Nobody else sees it, and so neither what it shifts. */
  isLocal?: boolean;
  /** An element that was slipped in under another one, or a column in place of what it has taken in. */
  insertedId?: string;
  /** What was changed, and what it was taken from. */
  ids: readonly string[];
  isWrittenSince?: boolean;
};

/** While the board was still being drawn, nothing but what was changed has grown by the change. */
let recentChange: (RecentChange & { isAmidDrawing: boolean }) | undefined;
let cancelForgetting: (() => void) | undefined;

export function forgetChange() {
  cancelForgetting?.();
  recentChange = undefined;
}

export function noteChange(change: RecentChange) {
  cancelForgetting?.();
  const { isAmidDrawing = !!getPendingViews(), ids = [] } = recentChange ?? {};
  recentChange = { ...recentChange, isWrittenSince: false, ...change, isAmidDrawing, ids: [...ids, ...change.ids] };
  cancelForgetting = afterDrawing(forgetChange);
}

/** To be told when a text changes again that has just been saved: what follows is saved as another step. */
export function noteWriting() {
  if (recentChange) recentChange.isWrittenSince = true;
}

export const getRecentChange = () => recentChange;

/** For a shift that no step has caused, as one for a preview: it goes back with the last one that touched any of these. */
export function getLastStepOf(state: RootState, ids: readonly string[]) {
  const undoRedo = getUndoRedoState(state);
  const hasTouched = ({ redo }: UndoPair) => !!redo && getEditedElementIds(redo).some((id) => ids.includes(id));
  const hasStep = (id: number) => !!undoRedo.get('transactions').get(id)?.some(hasTouched);
  return undoRedo.get('undoStack').findLast(hasStep) ?? IGNORE_UNDO_REDO_TRANSACTION_ID;
}

let unsavedTyping: { elementId: string; transactionId: number } | undefined;
/** Gestures that began with the save of a typed text, by the transaction in which its neighbours were shifted. */
const joinedTransactions = new Map<number, number>();

export function getTypingTransactionId(elementId: string) {
  if (unsavedTyping?.elementId !== elementId) unsavedTyping = { elementId, transactionId: getNewTransactionId() };
  return unsavedTyping.transactionId;
}

/** A text, a title, a caption, a cell or a comment; not a colour that is picked while they are written. */
function savesText(action: AppAction, ids: readonly unknown[]) {
  if (isCommentChange(action)) return action.type !== COMMENTS_DELETE && !!action.text && ids.includes(action.threadId);
  if (isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE)) return ids.includes(action.id);
  return (
    isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) &&
    action.updates.some(
      ({ id, changes, tableEdit }) => ids.includes(id) && (tableEdit || hasVersionableProperties(changes)),
    )
  );
}

function savesTyping(state: RootState, action: AppAction, elementId: string) {
  const isLatePart = getUndoRedoState(state)
    .get('undoStack')
    .includes(action.transactionId ?? 0);
  // The text of a clone is its original's, and the title of an alias that of its board.
  const ids = [elementId, getLinkedElementId(getElements(state).get(elementId))];
  return !isLatePart && flattenBatch(action).some((member) => savesText(member, ids));
}

/** The save of a typed text joins the shifts that the typing has caused, and so does all that its gesture goes on to do. */
export function joinTyping(state: RootState, action: AppAction): AppAction {
  const { transactionId: gestureId = 0 } = action;
  if (unsavedTyping && savesTyping(state, action, unsavedTyping.elementId)) {
    const { transactionId } = unsavedTyping;
    unsavedTyping = undefined;
    if (gestureId) joinedTransactions.set(gestureId, transactionId);
    return { ...action, transactionId };
  }
  const transactionId = joinedTransactions.get(gestureId);
  return transactionId ? { ...action, transactionId } : action;
}
