import { ERROR_MESSAGES } from '#common/error/errorConstants.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { getErrorMessage, getResponseStatusCode } from '../../errorUtil.ts';

const TOO_MANY_REQUESTS = 429;
const DELAYS = [500, 1500];

/** A request that has timed out is not repeated: whoever waits has waited long enough. */
function isPassingTrouble(error: unknown) {
  const status = getResponseStatusCode(error);
  return status
    ? status === TOO_MANY_REQUESTS || status >= 500
    : getErrorMessage(error) === ERROR_MESSAGES.NETWORK_ERROR;
}

/** Reads what the page cannot do without, and what one lost or refused answer must not keep from it. */
export async function withRepeats<Answer>(read: () => Promise<Answer>) {
  for (const pause of DELAYS) {
    try {
      return await read();
    } catch (error) {
      if (!isPassingTrouble(error)) throw error;
      await delay(pause);
    }
  }
  return read();
}
