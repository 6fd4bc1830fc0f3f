import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getPermissionsForBoard } from '#client/utils/permissions/permissionTokenActions.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { selectIsSocketConnected } from '#client/utils/socket/socketConnectionSelector.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getLinkAclId, getPublishedPermissionId } from './boardSharingSelector.ts';

/** The id that the board's link carries. It is no part of the board's record, and is fetched when it is not held. */
export function usePublishedPermissionId(board: MaybeElement) {
  const dispatch = useAppDispatch();
  const permissionId = useAppSelector((state) => getPublishedPermissionId(state, board));
  const isConnected = useAppSelector(selectIsSocketConnected);
  const boardId = getElementId(board);
  const missingAclId = permissionId ? undefined : getLinkAclId(board);

  useEffect(() => {
    if (boardId && missingAclId && isConnected) dispatch(getPermissionsForBoard({ boardId })).catch(ignoreFetchFailure);
  }, [dispatch, boardId, missingAclId, isConnected]);

  return permissionId;
}
