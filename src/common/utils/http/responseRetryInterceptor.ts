import { delay } from '../lib/delay.ts';
import { HttpError } from './HttpError.ts';
import { ERROR_CODES } from './httpConstants.ts';
import { isChallenge } from './responseChallengeInterceptor.ts';

const INITIAL_DELAY = 100;
const POWER = 3;
const FALLBACK_TIMEOUT = 1000;

const isServerError = ({ response }: HttpError) => (response?.status ?? 0) >= 500;

const isTimeoutError = ({ code }: HttpError) => code === ERROR_CODES.CONNECTION_ABORTED;

/** A firewall's challenge is answered once, also for a request that asks for no repeats. */
function getAllowedRepeats(error: HttpError, canAnswerChallenge: boolean) {
  const { retry = 0 } = error.config;
  if (isChallenge(error.response)) return canAnswerChallenge ? retry || 1 : 0;
  return isServerError(error) || isTimeoutError(error) ? retry : 0;
}

const getDelay = (error: HttpError, repeat: number) =>
  isTimeoutError(error) ? (error.config.timeout || FALLBACK_TIMEOUT) * repeat : INITIAL_DELAY * repeat ** POWER;

type RetryOptions = {
  canAnswerChallenge: boolean;
  onRetry: (error: HttpError, remainingAttempts: number) => void;
};

/** Repeats a request that asks for it with `retry`, after growing delays. */
export async function responseRetryInterceptor<Answer>(
  send: () => Promise<Answer>,
  { canAnswerChallenge, onRetry }: RetryOptions,
) {
  for (let repeats = 0; ; repeats++) {
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof HttpError)) throw error;
      const allowedRepeats = getAllowedRepeats(error, canAnswerChallenge);
      if (repeats >= allowedRepeats) throw error;

      onRetry(error, allowedRepeats - repeats);
      await delay(getDelay(error, repeats + 1));
    }
  }
}
