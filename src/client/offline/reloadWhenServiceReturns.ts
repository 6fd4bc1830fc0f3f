import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { refreshPage } from '../routing/pageLoad.ts';
import { checkAppServerConnection } from './appServerConnectionUtil.ts';

const CHECK_INTERVAL = 2 * SECOND;

let isWaiting = false;

/** Reloads only if it has found the service away: a start that fails for another reason would reload without end. */
export async function reloadWhenServiceReturns() {
  if (isWaiting || (await checkAppServerConnection())) return;
  isWaiting = true;
  do await delay(CHECK_INTERVAL);
  while (!(await checkAppServerConnection()));
  refreshPage();
}
