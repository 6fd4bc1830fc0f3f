import { useLayoutEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getUrlPermissionId } from '../../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { associatePermissionIdToBoard } from '../../utils/permissions/permissionsActions.ts';

const associateUrlPermissionId = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  const permissionId = getUrlPermissionId(getState());
  if (boardId && permissionId) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
};

/** Hands over the link by which the workspace was entered, before any effect fetches the board. */
export function UrlBoardPermissionIdSynchroniser() {
  const dispatch = useAppDispatch();
  const hasBoard = useAppSelector((state) => Boolean(getCurrentBoardId(state)));

  useLayoutEffect(() => {
    if (hasBoard) dispatch(associateUrlPermissionId());
  }, [dispatch, hasBoard]);

  return null;
}
