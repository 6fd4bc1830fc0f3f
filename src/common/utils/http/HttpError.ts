import { ERROR_MESSAGES } from '../../error/errorConstants.ts';
import { ERROR_CODES } from './httpConstants.ts';
import type { HttpResponse, RequestConfig } from './httpTypes.ts';

/** A failed request. It has a `response` if it was refused, and none if it got no answer. */
export class HttpError extends Error {
  override readonly name = 'HttpError';
  readonly code: string;
  readonly config: RequestConfig;
  readonly response?: HttpResponse;
  readonly status?: number;

  constructor(message: string, code: string, config: RequestConfig, response?: HttpResponse) {
    super(message);
    this.code = code;
    this.config = config;
    this.response = response;
    this.status = response?.status;
  }
}

export const createNetworkError = (config: RequestConfig) =>
  new HttpError(ERROR_MESSAGES.NETWORK_ERROR, ERROR_CODES.NETWORK, config);

export const createTimeoutError = (config: RequestConfig) =>
  new HttpError(`timeout of ${config.timeout}ms exceeded`, ERROR_CODES.CONNECTION_ABORTED, config);

export const createCancellationError = (config: RequestConfig) =>
  new HttpError('canceled', ERROR_CODES.CANCELLED, config);

export function rejectRefusal<Body>(response: HttpResponse<Body>) {
  const { status, config } = response;
  if (status >= 200 && status < 300) return response;

  const code = status >= 500 ? ERROR_CODES.BAD_RESPONSE : ERROR_CODES.BAD_REQUEST;
  throw new HttpError(`Request failed with status code ${status}`, code, config, response);
}
