import { HEADERS } from '#common/utils/http/httpConstants.ts';
import { hostGlobals } from '../../../platform/environment.ts';

/** The answer to a request that the page's head has sent in the same session. Each is handed out once. */
export async function takeEarlyAnswer(address: string, { headers, signal }: { headers: Headers; signal: AbortSignal }) {
  const { token, answers } = hostGlobals.earlyAnswers ?? {};
  const answer = answers?.[address];
  if (!answer || headers.get(HEADERS.AUTHORIZATION) !== `Bearer ${token}`) return undefined;

  answers[address] = undefined;
  const abortion = new Promise<never>((_, reject) => signal.addEventListener('abort', reject));
  return Promise.race([answer, abortion]);
}
