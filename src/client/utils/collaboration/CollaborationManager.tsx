import type { ReactNode } from 'react';
import {
  usePresenceExchange,
  useSocketChannels,
  useStaleBoardRefresh,
  useTrackedUserRecords,
  useUserActivityHeartbeat,
} from './collaborationHooks.ts';

/** Keeps channels, presence and stale boards in step with the current board. It draws only its children. */
export function CollaborationManager({ currentBoardId, children }: { currentBoardId: string; children: ReactNode }) {
  useSocketChannels(currentBoardId);
  useStaleBoardRefresh(currentBoardId);
  useUserActivityHeartbeat();
  usePresenceExchange();
  useTrackedUserRecords();
  return children;
}
