import { BOARD_ERROR, ERROR_MESSAGES } from '#common/error/errorConstants.ts';
import { prop, propIn } from '#common/utils/immutableHelper.ts';

export type ErrorDetails = {
  id?: string;
  url?: string;
  message?: string;
  code?: string;
  status?: number;
  statusText?: string;
  data?: unknown;
};

export const SERVICE_ERROR_PATH = ['response', 'data', 'error'];

export const getErrorMessage = prop<string>('message');
export const getErrorMessageFromResponse = propIn<string>([...SERVICE_ERROR_PATH, 'message']);
export const getErrorDisplayMessageFromResponse = propIn<string>([...SERVICE_ERROR_PATH, 'inner', 'displayMessage']);
export const getErrorName = propIn<string>([...SERVICE_ERROR_PATH, 'name']);
export const getResponseStatusCode = propIn<number>(['response', 'status']);

/** A plain record that may travel in an action. The rest of a response holds the request, with token and passwords. */
export function extractErrorDetailsForAction(error: unknown): ErrorDetails {
  const origin = { id: prop<string>('id', error), url: prop<string>('url', error) };
  const response = prop('response', error);
  if (!response) return { ...origin, message: getErrorMessage(error), code: prop('code', error) };
  return {
    ...origin,
    status: prop('status', response),
    statusText: prop('statusText', response),
    data: prop('data', response),
  };
}

/** A 404 comes while the proxy itself is being set up anew. */
const PROXY_FAILURES = [404, 502, 503, 504];

/** A proxy that does not reach the service answers in its place, with a page of its own. The service's answers are JSON. */
function isProxyFailure(error: unknown) {
  const data = propIn(['response', 'data'], error) ?? prop('data', error);
  return typeof data === 'string' && PROXY_FAILURES.includes(prop<number>('status', error) ?? 0);
}

/** Whether the service has not answered at all, as opposed to a refusal. */
export function isNetworkError(error: unknown): boolean {
  const code = prop('code', error);
  return (
    isProxyFailure(error) ||
    code === BOARD_ERROR.TIMEOUT ||
    code === BOARD_ERROR.CONNECTION_LOST ||
    getErrorMessage(error) === ERROR_MESSAGES.NETWORK_ERROR
  );
}

export const NO_CONNECTION_TEXT = 'No connection. This works as soon as it is back.';

/** What people read in the place where they have asked for something: the service's words, if it has answered. */
export const describeFailure = (error: unknown, otherwise: string) =>
  getErrorDisplayMessageFromResponse(error) ??
  getErrorMessageFromResponse(error) ??
  (isNetworkError(error) ? NO_CONNECTION_TEXT : otherwise);

export const isUnauthorisedError = (error: unknown) => getResponseStatusCode(error) === 401;
