import type { ElementFile } from '#common/elements/elementModel.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';

export const ATTACHMENT_UPLOAD_START = 'ATTACHMENT_UPLOAD_START';
export const ATTACHMENT_KEPT = 'ATTACHMENT_KEPT';
export const ATTACHMENT_SET_DATA = 'ATTACHMENT_SET_DATA';
export const ATTACHMENT_UPLOAD_PROGRESS = 'ATTACHMENT_UPLOAD_PROGRESS';
export const ATTACHMENT_UPLOAD_COMPLETE = 'ATTACHMENT_UPLOAD_COMPLETE';
export const ATTACHMENT_UPLOAD_FAILED = 'ATTACHMENT_UPLOAD_FAILED';
export const ATTACHMENT_CLEAN = 'ATTACHMENT_CLEAN';

/** What can be shown of a file before it is stored. A picture has its size in pixels and a small copy. */
export type AttachmentData = ElementFile & { width?: number; height?: number; dataUri?: string; transparent?: boolean };

export const attachmentUploadStart = (id: string, total: number) =>
  ({ type: ATTACHMENT_UPLOAD_START, id, total }) as const;

/** Says whether the file lies on this device, and so outlasts the page. */
export const attachmentKept = (id: string, isKept: boolean) => ({ type: ATTACHMENT_KEPT, id, isKept }) as const;

/** What makes way for a higher picture goes back in the undo step of its upload. */
export const attachmentSetData = (
  id: string,
  attachmentData: AttachmentData,
  transactionId = IGNORE_UNDO_REDO_TRANSACTION_ID,
) => ({ type: ATTACHMENT_SET_DATA, id, attachmentData, transactionId }) as const;

/** `isServiceFull` says that the file waits for room on the service. */
export const attachmentUploadProgress = (id: string, loaded: number, isServiceFull = false) =>
  ({ type: ATTACHMENT_UPLOAD_PROGRESS, id, loaded, isServiceFull }) as const;

export const attachmentUploadComplete = (id: string) => ({ type: ATTACHMENT_UPLOAD_COMPLETE, id }) as const;

/** Ends an upload that failed or was cancelled, and takes its preview away. */
export const attachmentUploadFailed = (id: string) => ({ type: ATTACHMENT_UPLOAD_FAILED, id }) as const;

/** Drops the records of uploads once what is stored has taken the place of their previews. */
export const cleanElementAttachment = (...ids: string[]) => ({ type: ATTACHMENT_CLEAN, ids }) as const;

export type AttachmentAction = ReturnType<
  | typeof attachmentUploadStart
  | typeof attachmentKept
  | typeof attachmentSetData
  | typeof attachmentUploadProgress
  | typeof attachmentUploadComplete
  | typeof attachmentUploadFailed
  | typeof cleanElementAttachment
>;
