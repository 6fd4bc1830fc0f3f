import type { RootState } from '../../store/storeTypes.ts';

export const getAttachments = (state: RootState) => state.get('app').get('attachments');

export const getAttachment = (state: RootState, id: string) => getAttachments(state).get(id);

export const hasUploads = (state: RootState) => getAttachments(state).some(({ isUploading }) => Boolean(isUploading));
