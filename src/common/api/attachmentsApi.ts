import type { AttachmentFileType } from '../files/fileConstants.ts';
import type { ImageType } from '../media/mediaConstants.ts';

export const TRACK_DOWNLOAD_ROUTE = 'elements/attachments/track-download';
export const PRESIGN_ROUTE = 'elements/attachments/presign';

/** Answers the picture at the query's `url`, so that its host does not learn who looks at it. */
export const SAFE_MEDIA_ROUTE = 'media/safe';

export type PresignRequest = {
  filename: string;
  contentType: string;
  /** The element that gets the file. For an avatar, any name. */
  elementId: string;
  fileType: AttachmentFileType;
  imageType?: ImageType;
  fileSize: number;
};

/** The file is sent to this address with a PUT. Without its query, it is the address of the stored file. */
export type PresignResponse = { presignedUrl: string };
