import { throttle } from 'es-toolkit';
import { createNetworkError, rejectRefusal } from '#common/utils/http/HttpError.ts';
import { HEADERS, METHODS } from '#common/utils/http/httpConstants.ts';
import type { HttpResponse } from '#common/utils/http/httpTypes.ts';
import { parseBody } from '../../utils/services/http/sendRequest.ts';

export type UploadControl = { signal: AbortSignal; onProgress: (loaded: number, isServiceFull?: boolean) => void };

/** Each report becomes an action, so a few a second are enough. */
const PROGRESS_INTERVAL = 333;

/** Sends by XMLHttpRequest: `fetch` does not tell how much has been sent. The storage never sees the session token. */
export async function putFile(url: string, file: File, { signal, onProgress }: UploadControl) {
  signal.throwIfAborted();
  const config = { url, method: METHODS.PUT };
  const request = new XMLHttpRequest();
  const reportProgress = throttle((loaded: number) => void onProgress(loaded), PROGRESS_INTERVAL);

  const answer = new Promise<HttpResponse>((resolve, reject) => {
    request.onload = () => {
      const { status, statusText, responseText } = request;
      resolve({ data: parseBody(responseText), status, statusText, headers: {}, config });
    };
    request.onerror = () => reject(createNetworkError(config));
    request.onabort = () => reject(signal.aborted ? signal.reason : createNetworkError(config));
  });
  request.upload.onprogress = ({ loaded }) => reportProgress(loaded);
  request.upload.onloadend = reportProgress.flush;
  signal.addEventListener('abort', () => request.abort());

  request.open(config.method, url);
  if (file.type) request.setRequestHeader(HEADERS.CONTENT_TYPE, file.type);
  request.send(file);
  rejectRefusal(await answer);
}
