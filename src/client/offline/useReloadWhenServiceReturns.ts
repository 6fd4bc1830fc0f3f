import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { refreshPage } from '../routing/pageLoad.ts';
import { checkAppServerConnection } from './appServerConnectionUtil.ts';

const CHECK_INTERVAL = 2 * SECOND;

/** Only after finding the service away: a start that fails for another reason would reload without end. */
export function useReloadWhenServiceReturns() {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isStopped = false;

    async function check({ wasAway }: { wasAway: boolean }) {
      const isAnswering = await checkAppServerConnection();
      if (isStopped) return;
      if (!isAnswering) timer = setTimeout(() => check({ wasAway: true }), CHECK_INTERVAL);
      else if (wasAway) refreshPage();
    }

    void check({ wasAway: false });
    return () => {
      isStopped = true;
      clearTimeout(timer);
    };
  }, []);
}
