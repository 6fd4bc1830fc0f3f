import { hostGlobals } from '#client/platform/environment.ts';
import { HEADERS } from '#common/utils/http/httpConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';

/**
 * An answer that nobody has asked for by then, as on a page without a board, says nothing new. Counted from when the
 * scripts have come, which takes long on a weak line.
 */
const LATEST_USE = performance.now() + 30 * SECOND;

type Request = { method: string; headers: Headers; signal: AbortSignal };

/** The answer to a request that the page's head has sent in the same session. Each is handed out once. */
export async function takeEarlyAnswer(address: string, { method, headers, signal }: Request) {
  // Whatever is written may change the early answers.
  if (method !== 'GET' || performance.now() > LATEST_USE) hostGlobals.earlyAnswers = undefined;
  const { token, answers } = hostGlobals.earlyAnswers ?? {};
  const answer = answers?.[address];
  if (!answer || headers.get(HEADERS.AUTHORIZATION) !== (token && `Bearer ${token}`)) return undefined;

  answers[address] = undefined;
  const abortion = new Promise<never>((_, reject) => signal.addEventListener('abort', reject));
  return Promise.race([answer, abortion]);
}
