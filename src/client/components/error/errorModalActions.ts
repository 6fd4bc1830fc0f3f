import type { Action } from '#common/actions/actionTypes.ts';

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
  attachmentErrors?: string[];
  validationError?: unknown;
};

export const openErrorModal = (modalId: string, data?: ErrorNoticeData) =>
  ({ type: ErrorModalActionType.ERROR_MODAL_OPEN, modalId, data }) as const;

export const closeErrorModal = () => ({ type: ErrorModalActionType.ERROR_MODAL_CLOSE }) as const;

export type ErrorModalAction = ReturnType<typeof openErrorModal | typeof closeErrorModal>;
