import { delay } from '#common/utils/lib/delay.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { preloadGuestViews } from '../../element/preloadGuestViews.ts';
import { matchRoutes, type RouteRecord } from '../../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationPathname, getLocationQuery } from '../../routing/routingSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { initialiseCurrentUser } from '../../user/currentUserInitialisation.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { associatePermissionIdToBoard } from '../../utils/permissions/permissionsActions.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { layoutLoading } from '../WorkspaceSwitch.tsx';

/**
 * Asks for the board in the address and for its reader, and resolves when it can be drawn.
 * Boards that are already held, and those whose tokens stand in the address, are left to the workspace.
 */
export const requestAddressedBoard =
  (routes: readonly RouteRecord[]): AppThunk<Promise<unknown>> =>
  async (dispatch, getState) => {
    const state = getState();
    const match = matchRoutes(routes, getLocationPathname(state));
    const boardId = match?.routes.at(-1)?.path === ROUTE_PATHS.BOARD ? match.params.currentBoardId : undefined;
    const isGuest = getCurrentUserIsGuest(state);
    const { [ROUTE_QUERY_KEYS.PERMISSION]: permissionId, [ROUTE_QUERY_KEYS.PERMISSION_TOKENS]: tokens } =
      getLocationQuery(state);
    const isOpen = permissionId || !isGuest;
    if (!boardId || tokens || !isOpen || getBoardResource(state, boardId)) return undefined;

    dispatch(currentBoardIdSet({ boardId }));
    if (permissionId) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
    const readerRequest = dispatch(initialiseCurrentUser());
    const boardRequest = dispatch(fetchBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure);
    return Promise.all([
      layoutLoading,
      readerRequest,
      boardRequest,
      // A board that the page's head has brought already is in the store after this moment.
      isGuest && Promise.race([boardRequest, delay(0)]).then(() => dispatch(preloadGuestViews(boardId))),
    ]);
  };
