import { hasRunningUploads, reviewUploads } from '../element/attachments/runningUploads.ts';
import type { AppMiddleware } from './storeTypes.ts';

/** Ends the upload of an element that is deleted or moved to the trash, and repeats it when the element is back. */
export const cancelAttachmentUploadMiddleware: AppMiddleware = () => (next) => (action) => {
  const result = next(action);
  if (hasRunningUploads()) reviewUploads();
  return result;
};
