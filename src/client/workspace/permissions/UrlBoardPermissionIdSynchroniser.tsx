import { useLayoutEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useLocation, useParams } from '../../routing/routerHooks.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getUrlPermissionId } from '../../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { associatePermissionIdToBoard } from '../../utils/permissions/permissionsActions.ts';
import { getReachingPermissionIds } from '../../utils/permissions/permissionsSelector.ts';

const associateUrlPermissionId = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  const permissionId = getUrlPermissionId(getState());
  if (boardId && permissionId) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
};

/** The desktop window follows a link without loading the page anew. */
const associateFollowedLink =
  (boardId: string, permissionId: string): AppThunk =>
  (dispatch, getState) => {
    if (getReachingPermissionIds(getState(), { elementId: boardId }).includes(permissionId)) return;
    dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
  };

/** Hands over the link by which the workspace or a board was entered, before any effect fetches the board. */
export function UrlBoardPermissionIdSynchroniser() {
  const dispatch = useAppDispatch();
  const hasBoard = useAppSelector((state) => Boolean(getCurrentBoardId(state)));
  const routeBoardId = useParams().currentBoardId;
  const routePermissionId = useLocation().query[ROUTE_QUERY_KEYS.PERMISSION];

  useLayoutEffect(() => {
    if (hasBoard) dispatch(associateUrlPermissionId());
  }, [dispatch, hasBoard]);

  useLayoutEffect(() => {
    if (routeBoardId && routePermissionId) dispatch(associateFollowedLink(routeBoardId, routePermissionId));
  }, [dispatch, routeBoardId, routePermissionId]);

  return null;
}
