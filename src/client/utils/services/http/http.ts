import axios from 'axios';
import { LOGIN_ROUTE } from '#common/api/authApi.ts';
import { HEADERS, METHODS } from '#common/utils/http/httpConstants.ts';
import type { HttpRequestOptions, HttpResponse } from '#common/utils/http/httpTypes.ts';
import { responseChallengeInterceptor } from '#common/utils/http/responseChallengeInterceptor.ts';
import { responseRetryInterceptor } from '#common/utils/http/responseRetryInterceptor.ts';
import { processError } from '../../../analytics/errorReporting.ts';
import { getCurrentUserToken } from '../../../auth/authService.ts';
import { logger } from '../../../logger/logger.ts';
import { getClientConfig } from '../../getClientConfig.ts';

const DEFAULT_TIMEOUT = 21_000;

/** Adds the session token to every request, so it is only for the service and the media service. */
export const sharedClient = axios.create({ method: METHODS.GET, timeout: DEFAULT_TIMEOUT, responseType: 'json' });

sharedClient.interceptors.request.use((request) => {
  const token = getCurrentUserToken();
  if (token) request.headers.set(HEADERS.AUTHORIZATION, `Bearer ${token}`);
  if (!request.headers.has(HEADERS.CACHE_CONTROL)) request.headers.set(HEADERS.CACHE_CONTROL, 'no-cache');
  return request;
});

sharedClient.interceptors.response.use(
  responseChallengeInterceptor,
  responseRetryInterceptor(sharedClient, (error, remainingAttempts) =>
    logger.warn(`RETRYING: A http error occurred (${remainingAttempts} attempts remaining)`, processError({ error })),
  ),
);

export const getApiRootUrl = () => `${getClientConfig().apiRoot ?? ''}/api`;

const sessionRefusalListeners = new Set<() => void>();

/** Tells of each request that the service refuses because the present session has ended. */
export function onSessionRefused(listener: () => void) {
  sessionRefusalListeners.add(listener);
  return () => void sessionRefusalListeners.delete(listener);
}

/** A 401 to a sign-in is about the password, and one to an earlier token is about an earlier session. */
function isSessionRefusal(error: unknown) {
  if (!axios.isAxiosError(error) || error.response?.status !== 401 || error.config?.url?.endsWith(LOGIN_ROUTE)) {
    return false;
  }
  const token = getCurrentUserToken();
  return !token || error.config?.headers.get(HEADERS.AUTHORIZATION) === `Bearer ${token}`;
}

sharedClient.interceptors.response.use(undefined, (error) => {
  if (isSessionRefusal(error)) for (const listener of sessionRefusalListeners) listener();
  throw error;
});

/** Calls the service. Every request carries the session token, so this is not for foreign addresses or file storage. */
export function http<Body = unknown>({
  url,
  prefix,
  headers,
  ...options
}: HttpRequestOptions): Promise<HttpResponse<Body>> {
  const { appVersion } = getClientConfig();
  return sharedClient.request<Body>({
    ...options,
    url: `${prefix ?? getApiRootUrl()}/${url}`,
    headers: {
      [HEADERS.ACCEPT_VERSION]: appVersion || '1.0.0',
      [HEADERS.CONTENT_TYPE]: 'application/json',
      ...headers,
    },
  });
}
