import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { preloadGuestViews } from '../../element/preloadGuestViews.ts';
import { matchRoutes, type RouteRecord } from '../../routing/matchRoutes.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { getLocationPathname, getLocationQuery } from '../../routing/routingSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { initialiseCurrentUser } from '../../user/currentUserInitialisation.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

/**
 * Asks for the board in the address and for its reader, and resolves when it can be drawn.
 * Links, whose tokens stand in the query, and boards that are already held are left to the workspace.
 */
export const requestAddressedBoard =
  (routes: readonly RouteRecord[]): AppThunk<Promise<unknown>> =>
  async (dispatch, getState) => {
    const state = getState();
    const match = matchRoutes(routes, getLocationPathname(state));
    const boardId = match?.routes.at(-1)?.path === ROUTE_PATHS.BOARD ? match.params.currentBoardId : undefined;
    const isGuest = getCurrentUserIsGuest(state);
    if (boardId && isGuest) preloadGuestViews();
    const hasQuery = Object.keys(getLocationQuery(state)).length > 0;
    if (!boardId || hasQuery || isGuest || getBoardResource(state, boardId)) return undefined;

    dispatch(currentBoardIdSet({ boardId }));
    return Promise.all([
      dispatch(initialiseCurrentUser()),
      dispatch(fetchBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure),
    ]);
  };
