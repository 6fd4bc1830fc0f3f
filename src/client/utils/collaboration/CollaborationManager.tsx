import type { ReactNode } from 'react';
import { useUserContactsTracker } from '../../user/contacts/useUserContactsTracker.ts';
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
  usePresenceExchange(currentBoardId);
  useTrackedUserRecords();
  useUserContactsTracker();
  return children;
}
