import {
  PRESIGN_ROUTE,
  type PresignRequest,
  type PresignResponse,
  TRACK_DOWNLOAD_ROUTE,
} from '#common/api/attachmentsApi.ts';
import { getFileName } from '#common/files/fileTypeUtils.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { http } from '../../utils/services/http/http.ts';
import { putFile, type UploadControl } from './putFile.ts';

export type UploadTarget = Pick<PresignRequest, 'elementId' | 'fileType' | 'imageType'>;

/** Answers the address of the stored file. */
export async function uploadFileToStorage(file: File, target: UploadTarget, control: UploadControl) {
  const { type: contentType, size: fileSize } = file;
  const data: PresignRequest = { ...target, filename: getFileName(file, contentType), contentType, fileSize };
  const response = await http<PresignResponse>({ method: METHODS.POST, url: PRESIGN_ROUTE, data, timeout: MINUTE });
  const { presignedUrl } = response.data;

  await putFile(presignedUrl, file, control);
  return presignedUrl.replace(/\?.*/, '');
}

/** Never rejects: a download does not depend on being counted. */
export const trackAttachmentDownload = (params: { attachmentId?: string; url: string }) =>
  http({ url: TRACK_DOWNLOAD_ROUTE, params }).catch(() => null);
