import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { cancelUpload, hasRunningUploads } from '../element/attachments/runningUploads.ts';
import type { AppMiddleware } from './storeTypes.ts';

function getDiscardedIds(action: AppAction): string[] {
  if (!isAction<ElementAction>(action, ELEMENT_DELETE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_MOVE_MULTI)) return [];
  switch (action.type) {
    case ELEMENT_DELETE:
      return [action.id];
    case ELEMENT_MOVE_AND_UPDATE:
      return isLocationInTrash(action.location) ? [action.id] : [];
    case ELEMENT_MOVE_MULTI:
      return (action.moves ?? []).filter(({ location }) => isLocationInTrash(location)).map(({ id }) => id);
    default:
      return [];
  }
}

/** Ends the upload of an element that anybody deletes or moves to the trash. */
export const cancelAttachmentUploadMiddleware: AppMiddleware = () => (next) => (action) => {
  if (hasRunningUploads()) flattenBatch(action).flatMap(getDiscardedIds).forEach(cancelUpload);
  return next(action);
};
