import { useEffect, useLayoutEffect } from 'react';
import { getElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { isElementId } from '#common/uid/idValidator.ts';
import { slugify } from '#common/utils/stringUtil.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoard, getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { areCurrentBoardAncestorsFetched } from '../element/board/boardSelector.ts';
import { getParentBoardId } from '../element/selectors/elementTraversalSelector.ts';
import type { RouteLocation } from '../routing/locationUtils.ts';
import { navigateToBoard, redirectToBoard } from '../routing/navigationActions.ts';
import { isModalOverBoard, startsWithPreview, startsWithPublishPreview } from '../routing/routePaths.ts';
import { useLocation, useParams } from '../routing/routerHooks.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';
import { getUrlPermissionId } from '../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getBestUrlPermissionId } from '../utils/permissions/permissionsSelector.ts';

const getCurrentBoardSlug = (state: RootState) => slugify(getTitle(getCurrentBoard(state)) ?? '') || undefined;

/** A step back to what was opened over a board leads back to that board, too. */
const getBoardBehindModal = ({ action, pathname, behind }: RouteLocation) =>
  action === 'POP' && isModalOverBoard(pathname)
    ? behind?.map((path) => path.split('/')[1]).find(isElementId)
    : undefined;

/** The route wins only when it changes: other code may choose another board while the address stays. */
function useRouteBoardId(routeBoardId: string | undefined) {
  const store = useAppStore();

  // The board is set before the paint, and before the effects that fetch the current board.
  useLayoutEffect(() => {
    if (!routeBoardId || routeBoardId === getCurrentBoardId(store.getState())) return;
    store.dispatch(currentBoardIdSet({ boardId: routeBoardId }));
  }, [store, routeBoardId]);
}

function useIsPreview() {
  const { pathname } = useLocation();
  return startsWithPreview(pathname) || startsWithPublishPreview(pathname);
}

/** An address may name any element, and a board that was a column can become one again while it is open. */
function getBoardAroundCurrentElement(state: RootState) {
  const element = getCurrentBoard(state);
  const isOpenable = !element || isBoard(element) || isSkeleton(element);
  return isOpenable ? undefined : getParentBoardId(state, getElementId(element) ?? '');
}

function useWayOutOfElement() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getBoardAroundCurrentElement);
  const isPreview = useIsPreview();

  useEffect(() => {
    if (boardId && !isPreview) dispatch(redirectToBoard({ boardId }));
  }, [dispatch, boardId, isPreview]);
}

function useCanonicalAddress(boardId: string | undefined, routeSlug: string | undefined) {
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const isPreview = useIsPreview();
  const slug = useAppSelector(getCurrentBoardSlug);
  const permissionId = useAppSelector(getBestUrlPermissionId);
  const isKnown = useAppSelector(
    (state) => boardId === getCurrentBoardId(state) && areCurrentBoardAncestorsFetched(state),
  );

  useEffect(() => {
    if (!boardId || !isKnown || isPreview) return;
    if (slug === routeSlug && permissionId === getUrlPermissionId(store.getState())) return;
    dispatch(navigateToBoard({ boardId, slug, permissionId }));
  }, [dispatch, store, boardId, isKnown, isPreview, slug, routeSlug, permissionId]);
}

/** Keeps the current board in step with the route, and the address in step with the board's title and link. */
export function CurrentBoardIdSynchroniser() {
  const { currentBoardId, slug } = useParams();
  const location = useLocation();
  // After a reload, only its address tells over which board the sign-up stands.
  const publicBoardId = location.query[ROUTE_QUERY_KEYS.PUBLIC_BOARD_ID];
  useRouteBoardId(currentBoardId ?? publicBoardId ?? getBoardBehindModal(location));
  useCanonicalAddress(currentBoardId, slug);
  // The way out comes last, since the last address counts.
  useWayOutOfElement();
  return null;
}
