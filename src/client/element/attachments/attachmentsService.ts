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
import { toTransferUrl } from '../../utils/storageUrls.ts';
import { putFile, type UploadControl } from './putFile.ts';

export type UploadTarget = Pick<PresignRequest, 'elementId' | 'fileType' | 'imageType'>;

async function awsPresign(data: PresignRequest) {
  const response = await http<PresignResponse>({ method: METHODS.POST, url: PRESIGN_ROUTE, data, timeout: MINUTE });
  return response.data.presignedUrl;
}

/** Drops the query, because the signature must not get into what is stored. */
const generateRenderUrlFromPresignedUrl = (presignedUrl: string) => presignedUrl.replace(/\?.*/, '');

/** Answers the address of the stored file. */
export async function uploadFileToS3(file: File, target: UploadTarget, control: UploadControl) {
  control.signal.throwIfAborted();
  const { type: contentType, size: fileSize } = file;
  const url = await awsPresign({ ...target, filename: getFileName(file, contentType), contentType, fileSize });
  await putFile(toTransferUrl(url), file, control);
  return generateRenderUrlFromPresignedUrl(url);
}

/** Counts a download. It never rejects, because no download depends on being counted. */
export const trackAttachmentDownload = (params: { attachmentId?: string; url: string }) =>
  http({ url: TRACK_DOWNLOAD_ROUTE, params }).catch(() => null);
