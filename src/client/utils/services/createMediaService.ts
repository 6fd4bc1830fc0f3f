/*
 * Turns a request function that it is given into typed calls for exports, images, links and board
 * previews. Each call sorts its arguments: ids that address something go into the path, tokens
 * into headers, and the rest into the body or the query. Two inner helpers set the method and the
 * headers, and the service keeps no state between calls.
 */
import type { ElementImage } from '#common/elements/elementModel.ts';
import type { ImageType } from '#common/media/mediaConstants.ts';
import { PERMISSION_QUERY_KEY } from '#common/permissions/permissionConstants.ts';
import { CUSTOM_HTTP_HEADERS, HEADERS, METHODS } from '#common/utils/http/httpConstants.ts';
import type { HttpRequestOptions, HttpResponse } from '#common/utils/http/httpTypes.ts';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';

/** Sends a request whose `url` is relative to the media service. */
type MediaRequest = <Body>(options: HttpRequestOptions) => Promise<HttpResponse<Body>>;

type Credentials = { permissionToken?: string; userToken?: string };
type ExportOptions = { format?: 'linear' | 'canvas'; fileType?: string; quality?: 'regular' | 'high' };

type ElementExport = ExportOptions &
  Credentials & {
    elementId: string;
    permissionId?: string;
    includeChildBoards?: boolean;
    locale?: string;
    timezone?: string;
  };
type BulkExport = ExportOptions & { boardId: string; userId: string };
type MediaExport = { boardId: string; sessionId: string; permissionId?: string; permissionToken?: string };
type ImageResize = { url: string; slug?: string; callbackUrl?: string; imageType?: ImageType };
type LinkQuery = { id: string; url: string; environmentFolder?: string; userId?: string };
type PreviewQuery = { boardId: string; permissionId?: string; maxAge?: number; userToken?: string; locale?: string };

/**
 * Spreading a missing token adds nothing, so the header is left out altogether and never reads
 * `Bearer undefined`.
 */
const toHeaders = ({ permissionToken, userToken }: Credentials) => ({
  ...(permissionToken && { [CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS]: permissionToken }),
  ...(userToken && { [HEADERS.AUTHORIZATION]: `Bearer ${userToken}` }),
});

/**
 * A string is taken for a data URI and sent as a plain field, while a file needs a multipart form.
 * The options arrive as JSON text in both cases, because a form field holds only text or a file.
 */
function toUploadBody(source: Blob | string, options: string) {
  if (typeof source === 'string') return { dataUri: source, options };
  const form = new FormData();
  form.append('file', source);
  form.append('options', options);
  return form;
}

export function createMediaService(request: MediaRequest) {
  // Every read gets the same timeout of a minute; for `post` the caller chooses it, since uploads
  // and exports take longer than lookups.
  const get = (url: string, params: HttpRequestOptions['params'], credentials: Credentials = {}) =>
    request<unknown>({ method: METHODS.GET, url, params, timeout: MINUTE, headers: toHeaders(credentials) });
  const post = <Body>(url: string, timeout: number, data: object, credentials: Credentials = {}) =>
    request<Body>({ method: METHODS.POST, url, data, timeout, headers: toHeaders(credentials) });

  return {
    export: {
      // Both tokens are taken out of `data` so that they travel only as headers. What remains,
      // such as `format` and `permissionId`, becomes the body.
      exportElement: ({ elementId, permissionToken, userToken, ...data }: ElementExport) =>
        post<{ fileUrl?: string }>(`export/${elementId}`, 2 * MINUTE, data, { permissionToken, userToken }),
      // Sends no credentials; the `userId` goes along in the body.
      bulkExportBoard: ({ boardId, ...data }: BulkExport) => post(`export/${boardId}/bulk`, 10 * SECOND, data),
      // Allows ten seconds against the two minutes of `exportElement`, and its answer carries
      // `isMailed` in place of a file's address.
      exportBoardMedia: ({ boardId, permissionToken, ...data }: MediaExport) =>
        post<{ isMailed: boolean }>(`export/${boardId}/zip`, 10 * SECOND, data, { permissionToken }),
    },
    image: {
      /** Takes a file, or a data URI. */
      uploadMediaFile: (source: Blob | string, options: object = {}) =>
        post('image', 5 * MINUTE, toUploadBody(source, JSON.stringify(options))),
      resizeImage: (data: ImageResize) => post<ElementImage>('image/resize', MINUTE, data),
      // Picks out `url` alone, so further fields on the argument do not reach the query.
      createThumbnail: ({ url }: { url: string }) => get('image/thumb', { url }),
    },
    link: {
      // The id is sent as `elementId` in the body, not in the path.
      fetchLink: ({ id, ...data }: LinkQuery) => post('link', MINUTE, { ...data, elementId: id }),
    },
    preview: {
      // `maxAge` is renamed to `max-age` for the query, and only the user's token goes into a
      // header.
      fetchBoardPreview: ({ boardId, permissionId, maxAge, locale, userToken }: PreviewQuery) =>
        get(`preview/${boardId}`, { [PERMISSION_QUERY_KEY]: permissionId, 'max-age': maxAge, locale }, { userToken }),
    },
  };
}
