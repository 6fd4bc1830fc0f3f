import { useEffect, useLayoutEffect } from 'react';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { slugify } from '#common/utils/stringUtil.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoard, getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { areCurrentBoardAncestorsFetched } from '../element/board/boardSelector.ts';
import { navigateToBoard } from '../routing/navigationActions.ts';
import { startsWithPreview, startsWithPublishPreview } from '../routing/routePaths.ts';
import { useLocation, useParams } from '../routing/routerHooks.ts';
import { getUrlPermissionId } from '../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getBestUrlPermissionId } from '../utils/permissions/permissionsSelector.ts';

const getCurrentBoardSlug = (state: RootState) => slugify(getTitle(getCurrentBoard(state)) ?? '') || undefined;

/** The route wins only when it changes: other code may choose another board while the address stays. */
function useRouteBoardId(routeBoardId: string | undefined) {
  const store = useAppStore();

  // Before the paint, and before the effects that fetch the current board.
  useLayoutEffect(() => {
    if (!routeBoardId || routeBoardId === getCurrentBoardId(store.getState())) return;
    store.dispatch(currentBoardIdSet({ boardId: routeBoardId }));
  }, [store, routeBoardId]);
}

function useCanonicalAddress(boardId: string | undefined, routeSlug: string | undefined) {
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const { pathname } = useLocation();
  const slug = useAppSelector(getCurrentBoardSlug);
  const permissionId = useAppSelector(getBestUrlPermissionId);
  const isKnown = useAppSelector(
    (state) => boardId === getCurrentBoardId(state) && areCurrentBoardAncestorsFetched(state),
  );
  const isPreview = startsWithPreview(pathname) || startsWithPublishPreview(pathname);

  useEffect(() => {
    if (!boardId || !isKnown || isPreview) return;
    if (slug === routeSlug && permissionId === getUrlPermissionId(store.getState())) return;
    dispatch(navigateToBoard({ boardId, slug, permissionId }));
  }, [dispatch, store, boardId, isKnown, isPreview, slug, routeSlug, permissionId]);
}

/** Keeps the current board in step with the route, and the address in step with the board's title and link. */
export function CurrentBoardIdSynchroniser() {
  const { currentBoardId, slug } = useParams();
  useRouteBoardId(currentBoardId);
  useCanonicalAddress(currentBoardId, slug);
  return null;
}
