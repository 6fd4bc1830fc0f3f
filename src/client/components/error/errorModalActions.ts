import type { Action } from '#common/actions/actionTypes.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import type { LostFile } from '../../element/drafts/keepDraft.ts';

export const ErrorModalActionType = {
  ERROR_MODAL_OPEN: 'ERROR_MODAL_OPEN',
  ERROR_MODAL_CLOSE: 'ERROR_MODAL_CLOSE',
} as const;

/** Plain data only: it crosses from the shell to the window. */
export type ErrorNoticeData = {
  error?: { code?: string; message?: string; [field: string]: unknown };
  boardId?: string | null;
  /** The action that the service refused. */
  action?: Action;
  isRestored?: boolean;
  /** The board that the address names could not be loaded, so closing the notice leads to another one. */
  isBoardFailure?: boolean;
  attachmentErrors?: string[];
  /** What the user has written, and nobody will find where it was meant to stand. */
  lostTexts?: StoredText[];
  /** Why they could not be saved, if it is that. */
  isBoardFull?: boolean;
  /** Files that lie on this device, but will not reach the service. */
  lostFiles?: LostFile[];
  /** Strokes wait on this device until their author may draw there again. */
  areStrokesKept?: boolean;
  /** What else was changed in vain, by name. */
  lostEdits?: string[];
  validationError?: unknown;
};

/** With `keepsFirst`, a notice that is open already stays. */
export const openErrorModal = (modalId: string, data?: ErrorNoticeData, { keepsFirst = false } = {}) =>
  ({ type: ErrorModalActionType.ERROR_MODAL_OPEN, modalId, data, keepsFirst }) as const;

export const closeErrorModal = () => ({ type: ErrorModalActionType.ERROR_MODAL_CLOSE }) as const;

export type ErrorModalAction = ReturnType<typeof openErrorModal | typeof closeErrorModal>;
