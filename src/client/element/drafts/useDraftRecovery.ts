import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getClientIdSelector } from '../../user/clientDataSelector.ts';
import { NULL_CLIENT_ID } from '../../user/currentUserConstants.ts';
import { isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { selectIsSocketConnected, selectIsVisiblyDisconnected } from '../../utils/socket/socketConnectionSelector.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { bringBackDrafts, bringBackUntouchedDrafts } from './bringBackDrafts.ts';

/** Saves what editors have left unsaved on the board, when their author sees it again. */
export function useDraftRecovery(boardId: string) {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(
    (state) =>
      isCurrentUserAvailable(state) && isCurrentBoardFetched(state) && getClientIdSelector(state) !== NULL_CLIENT_ID,
  );
  const isConnected = useAppSelector(selectIsSocketConnected);
  const isAway = useAppSelector(selectIsVisiblyDisconnected);

  // What could not be put back waits for the right to it.
  const permissions = useAppSelector(getCurrentBoardPermissions);

  useEffect(() => {
    if (!isReady) return;
    // After a failure, the next connection brings the next try.
    if (isConnected) dispatch(bringBackDrafts(boardId)).catch(noop);
    else if (isAway) dispatch(bringBackUntouchedDrafts(boardId)).catch(noop);
  }, [dispatch, boardId, isReady, isConnected, isAway, permissions]);
}
