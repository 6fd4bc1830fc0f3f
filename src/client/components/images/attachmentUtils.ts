import { prop, propIn } from '#common/utils/immutableHelper.ts';
import type { AttachmentTransfer } from '../../element/attachments/attachmentsReducer.ts';

/** The record of an upload, plain or persistent. */
export type MaybeAttachment = object | null | undefined;

export const getAttachmentPreviewUri = (attachment: MaybeAttachment) => propIn<string>(['data', 'dataUri'], attachment);

export const getAttachmentImageSize = (attachment: MaybeAttachment) => ({
  width: propIn<number>(['data', 'width'], attachment),
  height: propIn<number>(['data', 'height'], attachment),
});

export const isAttachmentFetched = (attachment: MaybeAttachment) => Boolean(prop('fetched', attachment));

/** The progress in percent. Nothing when no upload runs, or nothing is to be sent. */
export function getAttachmentUploadProgress(attachment: AttachmentTransfer | undefined) {
  const { isUploading, loaded = 0, total } = attachment ?? {};
  return isUploading && total ? (loaded / total) * 100 : undefined;
}
