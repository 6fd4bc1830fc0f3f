import { useEffect } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { getPermissionsForBoard } from '../../../../utils/permissions/permissionTokenActions.ts';
import { ignoreFetchFailure } from '../../../../utils/services/http/asyncResource/asyncResource.ts';
import { selectIsSocketConnected } from '../../../../utils/socket/socketConnectionSelector.ts';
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
