import { prop, propIn } from '#common/utils/immutableHelper.ts';

/** The record of an upload, plain or persistent. */
export type MaybeAttachment = object | null | undefined;

export const getAttachmentPreviewUri = (attachment: MaybeAttachment) => propIn<string>(['data', 'dataUri'], attachment);

export const getAttachmentImageSize = (attachment: MaybeAttachment) => ({
  width: propIn<number>(['data', 'width'], attachment),
  height: propIn<number>(['data', 'height'], attachment),
});

export const isAttachmentFetched = (attachment: MaybeAttachment) => Boolean(prop('fetched', attachment));
