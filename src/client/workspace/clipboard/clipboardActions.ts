import type { QVElement } from '#common/elements/elementModel.ts';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { getCurrentTransactionId } from '../../utils/undoRedo/undoRedoTransactionManager.ts';
import {
  ELEMENT_CLIPBOARD_PASTE,
  ELEMENT_CLIPBOARD_SAVE,
  ELEMENT_CLIPBOARD_UNDO,
  PENDING_CUT_KEY,
} from './clipboardConstants.ts';
import { getClipboardSave, getHasPendingCut } from './clipboardSelectors.ts';

export type ClipboardOperation = 'cut' | 'copy';
export type ClipboardElement = Pick<QVElement, 'elementType' | 'location' | 'content'> & { id: string };

export type ClipboardSave = {
  saveId: string;
  operation: ClipboardOperation;
  /** From the back to the front. */
  elements: readonly ClipboardElement[];
  /** In grid units, around those of the elements that stood on a canvas. */
  elementsBoundingRect: Rect;
  /** The text that the system's clipboard got along with the elements. Absent where it could not be written. */
  systemText?: string;
};

export type ClipboardElementsPayload = Omit<ClipboardSave, 'systemText'> & { sessionId: string };

export const saveToClipboard = (save: ClipboardSave, pasteCount: number) =>
  ({
    type: ELEMENT_CLIPBOARD_SAVE,
    ...save,
    pasteCount,
    timestamp: getCurrentTime(),
    lastTransactionId: getCurrentTransactionId(),
  }) as const;

export const clipboardPasted = (pasteCount: number) => ({ type: ELEMENT_CLIPBOARD_PASTE, pasteCount }) as const;

/** The cut elements show again where they were. */
const cutEnded = () => ({ type: ELEMENT_CLIPBOARD_UNDO }) as const;

export type ClipboardAction = ReturnType<typeof saveToClipboard | typeof clipboardPasted | typeof cutEnded>;

/** For the user who thinks better of it. What is still on the clipboard is then copied by a paste, in any tab. */
export const cancelCut = (): AppThunk => (dispatch) => {
  trySetLocalStorageItem(PENDING_CUT_KEY, '');
  dispatch(cutEnded());
};

/** Shows the cut elements again when something else has taken their place on the clipboard since. */
export const endReplacedCut =
  (pastedPayload: string): AppThunk =>
  (dispatch, getState) => {
    const saveId = getClipboardSave(getState())?.saveId ?? '';
    if (getHasPendingCut(getState()) && !pastedPayload.includes(saveId)) dispatch(cutEnded());
  };
