import { Map as ImMap } from 'immutable';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import {
  ATTACHMENT_CLEAN,
  ATTACHMENT_KEPT,
  ATTACHMENT_SET_DATA,
  ATTACHMENT_UPLOAD_COMPLETE,
  ATTACHMENT_UPLOAD_FAILED,
  ATTACHMENT_UPLOAD_PROGRESS,
  ATTACHMENT_UPLOAD_START,
  type AttachmentAction,
  type AttachmentData,
} from './attachmentActions.ts';

export type AttachmentTransfer = {
  data?: AttachmentData;
  isUploading?: boolean;
  /** How much has been sent, in bytes. */
  loaded?: number;
  total?: number;
  /** Whether the file is stored, so that the local preview can go once the stored picture has loaded. */
  fetched?: boolean;
  /** Whether the file outlasts the page. Nothing while it is being written. */
  isKept?: boolean;
  isServiceFull?: boolean;
};

/** The transfers by element id, with the suffix that the upload was given. */
type AttachmentsState = ImMap<string, AttachmentTransfer>;

export function attachmentsReducer(
  state: AttachmentsState = ImMap(),
  action: AttachmentAction | ElementUpdateAction,
): AttachmentsState {
  switch (action.type) {
    case ATTACHMENT_UPLOAD_START:
      return state.set(action.id, { isUploading: true, loaded: 0, total: action.total });
    case ATTACHMENT_KEPT:
      return state.update(action.id, (transfer) => transfer && { ...transfer, isKept: action.isKept });
    case ATTACHMENT_SET_DATA:
      return state.update(action.id, (transfer) => ({ ...transfer, data: action.attachmentData }));
    case ATTACHMENT_UPLOAD_PROGRESS:
      return state.update(
        action.id,
        (transfer) => transfer && { ...transfer, loaded: action.loaded, isServiceFull: action.isServiceFull },
      );
    case ATTACHMENT_UPLOAD_COMPLETE:
      return state.update(action.id, (transfer) => transfer && { ...transfer, isUploading: false, fetched: true });
    case ATTACHMENT_UPLOAD_FAILED:
      return state.delete(action.id);
    case ATTACHMENT_CLEAN:
      return state.deleteAll(action.ids);
    case ELEMENT_UPDATE: {
      // Where the stored picture had not loaded before it was taken back, its preview would stay in its place.
      const emptied = action.updates.filter(({ id, changes }) => changes.image === null && state.get(id)?.fetched);
      return state.deleteAll(emptied.map(({ id }) => id));
    }
    default:
      return state;
  }
}
