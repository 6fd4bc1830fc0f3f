import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { http } from '../utils/services/http/http.ts';

const ANSWER_TIME_LIMIT = 2 * SECOND;

/** Whether the service answers at all. Never rejects. */
export const checkAppServerConnection = () =>
  http<{ success?: boolean } | undefined>({ url: 'ping' }).then(
    ({ data }) => Boolean(data?.success),
    () => false,
  );

/** The same for somebody who waits: on a dead line, a request may go unanswered for minutes. */
export const isServiceAnswering = () =>
  Promise.race([checkAppServerConnection(), delay(ANSWER_TIME_LIMIT).then(() => false)]);
