import { processError } from '#client/analytics/errorReporting.ts';
import { getCurrentUserToken } from '#client/auth/authService.ts';
import { logger } from '#client/logger/logger.ts';
import { LOGIN_ROUTE } from '#common/api/authApi.ts';
import { createNetworkError, HttpError } from '#common/utils/http/HttpError.ts';
import { HEADERS, WAF_TOKEN_HEADER } from '#common/utils/http/httpConstants.ts';
import type { HttpRequestOptions, HttpResponse, RequestConfig } from '#common/utils/http/httpTypes.ts';
import { responseChallengeInterceptor } from '#common/utils/http/responseChallengeInterceptor.ts';
import { responseRetryInterceptor } from '#common/utils/http/responseRetryInterceptor.ts';
import { getClientConfig } from '../../getClientConfig.ts';
import { awsWafIntegrationAvailable, getWafToken } from './awsTokenUtils.ts';
import { sendRequest } from './sendRequest.ts';
import { noteServiceTime } from './serviceClock.ts';

export const getApiRootUrl = () => `${getClientConfig().apiRoot ?? ''}/api`;

const sessionRefusalListeners = new Set<() => void>();

/** Tells of each request that the service refuses because the present session has ended. */
export function onSessionRefused(listener: () => void) {
  sessionRefusalListeners.add(listener);
  return () => void sessionRefusalListeners.delete(listener);
}

/** A 401 to a sign-in is about the password, and one to an earlier token is about an earlier session. */
function isSessionRefusal(error: unknown) {
  if (!(error instanceof HttpError) || error.status !== 401 || error.config.url.endsWith(LOGIN_ROUTE)) {
    return false;
  }
  const token = getCurrentUserToken();
  return !token || error.config.headers?.[HEADERS.AUTHORIZATION] === `Bearer ${token}`;
}

async function addTokens(config: RequestConfig): Promise<RequestConfig> {
  const firewallToken = awsWafIntegrationAvailable() ? await getWafToken() : undefined;
  const token = getCurrentUserToken();
  const tokens = {
    ...(firewallToken && { [WAF_TOKEN_HEADER]: firewallToken }),
    ...(token && { [HEADERS.AUTHORIZATION]: `Bearer ${token}` }),
  };
  return { ...config, headers: { [HEADERS.CACHE_CONTROL]: 'no-cache', ...config.headers, ...tokens } };
}

const logRetry = (error: HttpError, remainingAttempts: number) =>
  logger.warn(`RETRYING: A http error occurred (${remainingAttempts} attempts remaining)`, processError({ error }));

/**
 * A proxy, or the portal of a hotel's network, may answer in place of the service, which sends no pages here. What such a
 * page says of success or of the session is no word of the service's. Its other refusals keep their status, by which they
 * are repeated, and count as network errors (`isNetworkError`).
 */
const isPageOfOthers = (response?: HttpResponse) =>
  !!response &&
  [200, 401].includes(response.status) &&
  !!response.headers[HEADERS.CONTENT_TYPE.toLowerCase()]?.startsWith('text/html');

async function askService<Body>(config: RequestConfig) {
  const answer = await sendRequest<Body>(config).catch((error: HttpError) => {
    throw isPageOfOthers(error.response) ? createNetworkError(config) : error;
  });
  if (isPageOfOthers(answer)) throw createNetworkError(config);
  return answer;
}

/** Adds the session token to every attempt, so it is only for the service and the media service. */
export async function requestWithSession<Body>(config: RequestConfig) {
  const canAnswerChallenge = awsWafIntegrationAvailable();
  const send = async () =>
    responseChallengeInterceptor(await askService<Body>(await addTokens(config)), canAnswerChallenge);
  try {
    return await responseRetryInterceptor(send, { canAnswerChallenge, onRetry: logRetry });
  } catch (error) {
    if (isSessionRefusal(error)) for (const listener of sessionRefusalListeners) listener();
    throw error;
  }
}

/** Calls the service. Every request carries the session token, so this is not for foreign addresses or file storage. */
export async function http<Body = unknown>({
  url,
  prefix,
  headers,
  ...options
}: HttpRequestOptions): Promise<HttpResponse<Body>> {
  const { appVersion } = getClientConfig();
  const response = await requestWithSession<Body>({
    ...options,
    url: `${prefix ?? getApiRootUrl()}/${url}`,
    headers: { [HEADERS.ACCEPT_VERSION]: appVersion || '1.0.0', ...headers },
  });
  noteServiceTime(response.headers.date);
  return response;
}
