import { type AxiosError, type AxiosInstance, isAxiosError } from 'axios';
import { delay } from '../lib/delay.ts';
import { ERROR_CODES } from './httpConstants.ts';
import type { HttpResponse } from './httpTypes.ts';

const INITIAL_DELAY = 100;
const POWER = 3;
const FALLBACK_TIMEOUT = 1000;

const isServerError = ({ response }: AxiosError) => (response?.status ?? 0) >= 500;

const isTimeoutError = ({ code }: AxiosError) =>
  code === ERROR_CODES.CONNECTION_ABORTED || code === ERROR_CODES.CONNECTION_RESET;

const isRetriableError = (error: AxiosError) => isServerError(error) || isTimeoutError(error);

const getDelay = (error: AxiosError, repeat: number) =>
  isTimeoutError(error) ? (error.config?.timeout || FALLBACK_TIMEOUT) * repeat : INITIAL_DELAY * repeat ** POWER;

/** The failure step of `client`: repeats the requests that ask for it with `retry`, after growing delays. */
export const responseRetryInterceptor =
  (client: AxiosInstance, onRetry?: (error: AxiosError, remainingAttempts: number) => void) =>
  async (error: unknown): Promise<HttpResponse> => {
    if (!isAxiosError(error) || !error.config || !isRetriableError(error)) throw error;

    const { retry = 0, _retryCount = 0 } = error.config;
    if (_retryCount >= retry) throw error;

    onRetry?.(error, retry - _retryCount);
    await delay(getDelay(error, _retryCount + 1));
    return client.request({ ...error.config, _retryCount: _retryCount + 1 });
  };
