import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import type { ElementsPurgeAction } from '../element/actions/elementLoadActions.ts';
import {
  giveUpUploads,
  hasRunningUploads,
  leaveUploads,
  reviewUploads,
} from '../element/attachments/runningUploads.ts';
import { isUserChange } from '../offline/userChange.ts';
import type { AppMiddleware } from './storeTypes.ts';

const getPurgedIds = (action: AppAction) =>
  flattenBatch(action).flatMap((member) =>
    isAction<ElementsPurgeAction>(member, ELEMENTS_PURGE) ? member.elementIds : [],
  );

/**
 * Ends the upload of an element that is deleted or moved to the trash, and repeats it when the element is back. What is
 * being uploaded is not purged to save memory: if it goes that way, the service does not have it.
 */
export const cancelAttachmentUploadMiddleware: AppMiddleware = () => (next) => (action) => {
  if (hasRunningUploads()) giveUpUploads(getPurgedIds(action));
  const result = next(action);
  if (!hasRunningUploads()) return result;
  if (isUserChange(action)) leaveUploads();
  reviewUploads();
  return result;
};
