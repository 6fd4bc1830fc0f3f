import { partition } from 'es-toolkit';
import { useEffect, useReducer } from 'react';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getRemoteCommentThreadDetails } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';

const PING_LIFETIME = 20 * SECOND;

/** The other people who are typing in a thread, its creator first. One whose pings cease drops out by itself. */
export function useTypingUserIds(threadId: string, creatorId?: string) {
  const currentUserId = useAppSelector(getCurrentUserId);
  const activity = useAppSelector((state) => getRemoteCommentThreadDetails(state).get(threadId));
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  const now = getCurrentTime();
  const recent = activity?.filter((time, userId) => userId !== currentUserId && now - time < PING_LIFETIME);
  const oldestPing = recent?.min();

  useEffect(() => {
    if (oldestPing === undefined) return;
    const timer = setTimeout(redraw, Math.min(oldestPing - now, 0) + PING_LIFETIME);
    return () => clearTimeout(timer);
  }, [oldestPing, now]);

  return partition([...(recent?.keys() ?? [])], (userId) => userId === creatorId).flat();
}
