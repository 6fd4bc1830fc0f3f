import { delay } from '../lib/delay.ts';
import { HttpError } from './HttpError.ts';
import { ERROR_CODES } from './httpConstants.ts';

const INITIAL_DELAY = 100;
const POWER = 3;
const FALLBACK_TIMEOUT = 1000;

const isServerError = ({ response }: HttpError) => (response?.status ?? 0) >= 500;

const isTimeoutError = ({ code }: HttpError) => code === ERROR_CODES.CONNECTION_ABORTED;

const isRetriableError = (error: HttpError) => isServerError(error) || isTimeoutError(error);

const getDelay = (error: HttpError, repeat: number) =>
  isTimeoutError(error) ? (error.config.timeout || FALLBACK_TIMEOUT) * repeat : INITIAL_DELAY * repeat ** POWER;

/** Repeats a request that asks for it with `retry`, after growing delays. */
export async function responseRetryInterceptor<Answer>(
  send: () => Promise<Answer>,
  onRetry: (error: HttpError, remainingAttempts: number) => void,
) {
  for (let repeats = 0; ; repeats++) {
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof HttpError) || !isRetriableError(error)) throw error;
      const { retry = 0 } = error.config;
      if (repeats >= retry) throw error;

      onRetry(error, retry - repeats);
      await delay(getDelay(error, repeats + 1));
    }
  }
}
