import { useEffect } from 'react';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { selectIsSplashVisible } from '../../auth/modals/splash/splashSelector.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { redirectToBoard, redirectToLogin } from '../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { useLocation } from '../../routing/routerHooks.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';

/** Leads from "/" to the current board once that is known, and a guest to the sign-in form. */
export function WorkspaceRootRedirectionManager() {
  const dispatch = useAppDispatch();
  const location = useLocation();
  const isRoot = location.pathname === ROUTE_PATHS.ROOT;
  const isSplashVisible = useAppSelector((state) => selectIsSplashVisible(state, location));
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const boardId = useAppSelector((state) => getElementId(getCurrentBoard(state)));

  useEffect(() => {
    if (!isRoot || isSplashVisible) return;
    if (isGuest) dispatch(redirectToLogin({ [ROUTE_QUERY_KEYS.FROM]: ROUTE_PATHS.ROOT }));
    else if (boardId) dispatch(redirectToBoard({ boardId, trackTiming: false }));
  }, [dispatch, isRoot, isSplashVisible, isGuest, boardId]);

  return null;
}
