import type { RootState } from '../../store/storeTypes.ts';

export const getAttachments = (state: RootState) => state.get('app').get('attachments');

export const getAttachment = (state: RootState, id: string) => getAttachments(state).get(id);

export const hasUploads = (state: RootState) => getAttachments(state).some(({ isUploading }) => Boolean(isUploading));

/** Whether a file on its way would be lost with the page. */
export const hasUploadsAtRisk = (state: RootState) =>
  getAttachments(state).some(({ isUploading, isKept }) => Boolean(isUploading && !isKept));
