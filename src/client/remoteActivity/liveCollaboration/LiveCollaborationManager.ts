import { useEffect } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { useUpdateEffect } from '../../utils/react/useUpdateEffect.ts';
import {
  liveCollaborationSocketConnect,
  liveCollaborationSocketDisconnect,
  liveCollaborationSocketUpdateChannel,
} from './liveCollaborationActions.ts';
import { liveCollaborationStore } from './liveCollaborationStore.ts';

/** Holds the live connection open while it is mounted, and takes it along from board to board. */
export function LiveCollaborationManager({ currentBoardId }: { currentBoardId: string }) {
  const userId = useAppSelector(getCurrentUserId);
  const boardIdRef = useUpdatedRef(currentBoardId);

  useEffect(() => {
    liveCollaborationStore.dispatch(liveCollaborationSocketConnect({ channel: boardIdRef.current, userId }));
    return () => void liveCollaborationStore.dispatch(liveCollaborationSocketDisconnect());
  }, [userId, boardIdRef]);

  useUpdateEffect(() => {
    liveCollaborationStore.dispatch(liveCollaborationSocketUpdateChannel(currentBoardId));
  }, [currentBoardId]);

  return null;
}
