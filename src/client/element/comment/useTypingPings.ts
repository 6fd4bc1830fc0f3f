import { useEffect, useMemo } from 'react';
import { commentsTypingPing, commentsTypingStop } from '#common/comments/commentActions.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';

/** The interval lies well within the time for which a ping counts. */
const PING_INTERVAL = 5 * SECOND;

/** Tells the others that this user types in the thread. It stops by itself when the view goes. */
export function useTypingPings(threadId: string) {
  const dispatch = useAppDispatch();

  const pings = useMemo(() => {
    let lastPingTime = 0;
    return {
      ping() {
        if (getCurrentTime() - lastPingTime < PING_INTERVAL) return;
        lastPingTime = getCurrentTime();
        dispatch(commentsTypingPing({ threadId }));
      },
      stop() {
        if (lastPingTime) dispatch(commentsTypingStop({ threadId }));
        lastPingTime = 0;
      },
    };
  }, [dispatch, threadId]);

  useEffect(() => pings.stop, [pings]);
  return pings;
}
