import axios from 'axios';
import { HEADERS, METHODS } from '#common/utils/http/httpConstants.ts';
import type { HttpRequestOptions, HttpResponse } from '#common/utils/http/httpTypes.ts';
import { responseChallengeInterceptor } from '#common/utils/http/responseChallengeInterceptor.ts';
import { responseRetryInterceptor } from '#common/utils/http/responseRetryInterceptor.ts';
import { processError } from '../../../analytics/errorReporting.ts';
import { getCurrentUserToken } from '../../../auth/authService.ts';
import { logger } from '../../../logger/logger.ts';
import { getClientConfig } from '../../getClientConfig.ts';

const DEFAULT_TIMEOUT = 21_000;

const client = axios.create({ method: METHODS.GET, timeout: DEFAULT_TIMEOUT, responseType: 'json' });

client.interceptors.request.use((request) => {
  const token = getCurrentUserToken();
  if (token) request.headers.set(HEADERS.AUTHORIZATION, `Bearer ${token}`);
  if (!request.headers.has(HEADERS.CACHE_CONTROL)) request.headers.set(HEADERS.CACHE_CONTROL, 'no-cache');
  return request;
});

client.interceptors.response.use(
  responseChallengeInterceptor,
  responseRetryInterceptor(client, (error, remainingAttempts) =>
    logger.warn(`RETRYING: A http error occurred (${remainingAttempts} attempts remaining)`, processError({ error })),
  ),
);

/** Calls the service. Every request carries the session token, so this is not for foreign addresses or file storage. */
export function http<Body = unknown>({
  url,
  prefix,
  headers,
  ...options
}: HttpRequestOptions): Promise<HttpResponse<Body>> {
  const { apiRoot, appVersion } = getClientConfig();
  return client.request<Body>({
    ...options,
    url: `${prefix ?? `${apiRoot ?? ''}/api`}/${url}`,
    headers: {
      [HEADERS.ACCEPT_VERSION]: appVersion || '1.0.0',
      [HEADERS.CONTENT_TYPE]: 'application/json',
      ...headers,
    },
  });
}
