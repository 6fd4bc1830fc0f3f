import { TRACK_DOWNLOAD_ROUTE } from '#common/api/attachmentsApi.ts';
import { http } from '../../utils/services/http/http.ts';

/** Never rejects: a download does not depend on being counted. */
export const trackAttachmentDownload = (params: { attachmentId?: string; url: string }) =>
  http({ url: TRACK_DOWNLOAD_ROUTE, params }).catch(() => null);
