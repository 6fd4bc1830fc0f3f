import { omit } from 'es-toolkit';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { nativeViewer } from '../hybridApp/nativeViewer.ts';
import { isHashHistoryPlatform } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { getCurrentUserIsGuest, getCurrentUserRootBoardId } from '../user/currentUserSelector.ts';
import { getClosestPermissionId } from '../utils/permissions/permissionsSelector.ts';
import { getBoardRoute, parseOwnUrl } from './boardLinks.ts';
import { getLocationUrl, type NavigationState, type QueryParams, withQuery } from './locationUtils.ts';
import { matchPath } from './pathPattern.ts';
import {
  type BoardAddress,
  buildBoardUrl,
  buildElementUrl,
  buildPublishPreviewUrl,
  ROUTE_PATHS,
  startsWithPublishPreview,
} from './routePaths.ts';
import { leavePages, push, replace } from './routingActions.ts';
import { ELEMENT_QUERY_PARAMS_ARRAY, ROUTE_QUERY_KEYS } from './routingConstants.ts';
import { getLocation, getLocationPathname, getLocationQuery, getUrlPermissionId } from './routingSelector.ts';

type HistoryOptions = { replaceUrl?: boolean };

type BoardNavigation = BoardAddress & NavigationState & HistoryOptions & { newTab?: boolean };

/** Going to the address that is already shown does nothing, so that it leaves no step in the history. */
export const navigateToUrl =
  (url: string, { replaceUrl, ...navigationState }: HistoryOptions & NavigationState = {}): AppThunk =>
  (dispatch, getState) => {
    const location = getLocation(getState());
    if (location && getLocationUrl(location) === url) return;
    dispatch(replaceUrl ? replace(url, navigationState) : push(url, navigationState));
  };

/** For a board that the user holds only by a link: a new tab would not know it. */
function addPermission(state: RootState, url: string) {
  const address = getBoardRoute(url) ? parseOwnUrl(url) : undefined;
  const permissionId = getClosestPermissionId(state, { elementId: address?.pathname.split('/')[1] });
  if (!address || !permissionId || address.searchParams.has(ROUTE_QUERY_KEYS.PERMISSION)) return url;
  address.searchParams.set(ROUTE_QUERY_KEYS.PERMISSION, permissionId);
  return address.href;
}

/**
 * A board opens in this window and every other address in a new one, as does a board where that is asked for. A link to the
 * board in view leaves no step in the history.
 */
export const openLink =
  (url: string, { newTab = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const route = newTab ? undefined : getBoardRoute(url);
    if (route) dispatch(navigateToUrl(route, { replaceUrl: !!getShownAddress(getState(), route.split(/[/?#]/)[1]) }));
    else window.open(addPermission(getState(), url), '_blank', 'noopener,noreferrer');
  };

/** The present address, when it is that of the given board. */
function getShownAddress(state: RootState, boardId: string): BoardAddress | undefined {
  const params = matchPath(ROUTE_PATHS.BOARD, getLocationPathname(state));
  if (params?.currentBoardId !== boardId) return undefined;
  return { boardId, slug: params.slug, permissionId: getUrlPermissionId(state), query: getLocationQuery(state) };
}

/** On the board's own route this only corrects what `address` names, in place. */
export const navigateToBoard =
  ({ newTab, replaceUrl, keepSelection, trackTiming, navigationSource, ...address }: BoardNavigation): AppThunk =>
  (dispatch, getState) => {
    const state = getState();

    // The packaged applications have one window. A new tab knows no link but the one in its address.
    if (newTab && !isHashHistoryPlatform(platformSingleton)) {
      const permissionId = getClosestPermissionId(state, { elementId: address.boardId });
      window.open(buildBoardUrl({ permissionId, ...address }), '_blank', 'noopener');
      return;
    }

    if (startsWithPublishPreview(getLocationPathname(state))) {
      dispatch(navigateToUrl(buildPublishPreviewUrl(address.boardId), { replaceUrl, keepSelection }));
      return;
    }

    const shownAddress = getShownAddress(state, address.boardId);
    const permissionId = address.boardId === getCurrentBoardId(state) ? getUrlPermissionId(state) : undefined;
    const url = buildBoardUrl({ permissionId, ...shownAddress, ...address });
    const isCorrection = !!shownAddress;
    const navigation = { keepSelection, trackTiming, navigationSource, isCorrection };
    dispatch(navigateToUrl(url, { replaceUrl: replaceUrl || isCorrection, ...navigation }));
  };

export const redirectToBoard = (navigation: BoardNavigation) => navigateToBoard({ ...navigation, replaceUrl: true });

const navigateToBoardOrRoot = (boardId: string | null | undefined, replaceUrl?: boolean) =>
  boardId ? navigateToBoard({ boardId, replaceUrl }) : navigateToUrl(ROUTE_PATHS.ROOT, { replaceUrl });

/**
 * Closes what has an address of its own. A step back would open it again, so this goes back itself where the wanted page
 * lies behind, and else puts that in its place.
 */
const closeFor =
  (isWanted: (pathname: string) => boolean, open: AppThunk): AppThunk =>
  (dispatch, getState) => {
    const location = getLocation(getState());
    const pages = (location?.behind?.findIndex(isWanted) ?? -1) + 1;
    const isThere = location && isWanted(location.pathname);
    dispatch(pages > 0 && !isThere ? leavePages(pages) : open);
  };

/** Puts the current board's address in place of the present one. */
export const redirectToCurrentBoard = (): AppThunk => (dispatch, getState) =>
  dispatch(navigateToBoardOrRoot(getCurrentBoardId(getState()), true));

/** Leaves a route modal for the board behind it. */
export const returnToCurrentBoard = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  const isPreviewed = startsWithPublishPreview(getLocationPathname(getState()));
  const path = isPreviewed ? ROUTE_PATHS.PUBLISH_PREVIEW : ROUTE_PATHS.BOARD;
  const isBoard = (pathname: string) => !!boardId && matchPath(path, pathname)?.currentBoardId === boardId;
  dispatch(closeFor(isBoard, redirectToCurrentBoard()));
};

/** Leaves a sign-in screen for the page on which it was chosen. A guest's board would only lead from there back to it. */
export const returnToRoot = (): AppThunk => (dispatch, getState) => {
  if (getCurrentUserIsGuest(getState())) dispatch(currentBoardIdSet({ boardId: null }));
  dispatch(
    closeFor((pathname) => pathname === ROUTE_PATHS.ROOT, navigateToUrl(ROUTE_PATHS.ROOT, { replaceUrl: true })),
  );
};

/** Leads to the user's home board. */
export const navigateToRootWorkspace =
  (replaceUrl?: boolean): AppThunk =>
  (dispatch, getState) =>
    dispatch(navigateToBoardOrRoot(getCurrentUserRootBoardId(getState()), replaceUrl));

/** Opens the element in its modal or a native viewer. `params` join the query, which keeps the board's link and search. */
export const navigateToElement =
  ({ elementId, params }: { elementId: string; params?: QueryParams }): AppThunk =>
  (dispatch, getState) => {
    if (!params && nativeViewer.present?.(elementId)) return;
    const { PERMISSION, FILTER_QUERY } = ROUTE_QUERY_KEYS;
    const search = getLocationQuery(getState())[FILTER_QUERY];
    const query = { [PERMISSION]: getUrlPermissionId(getState()), [FILTER_QUERY]: search, ...params };
    const previewedId = startsWithPublishPreview(getLocationPathname(getState())) && getCurrentBoardId(getState());
    const url = previewedId
      ? withQuery(buildPublishPreviewUrl(previewedId, elementId), query)
      : buildElementUrl(elementId, query);
    dispatch(navigateToUrl(url));
  };

export const navigateToLogin = (params?: QueryParams) => navigateToUrl(withQuery(ROUTE_PATHS.LOGIN, params));

export const redirectToLogin = (params?: QueryParams, state?: NavigationState) =>
  navigateToUrl(withQuery(ROUTE_PATHS.LOGIN, params), { ...state, replaceUrl: true });

export const navigateToRegister = (params?: QueryParams) => navigateToUrl(withQuery(ROUTE_PATHS.REGISTER, params));

export const navigateToRegisterTerms = (params: QueryParams) =>
  navigateToUrl(withQuery(ROUTE_PATHS.REGISTER_TERMS, params));

export const openEmailVerificationModal = () => navigateToUrl(ROUTE_PATHS.VERIFICATION_REQUIRED);

export const clearUrlFilterParams =
  (names: readonly string[] = ELEMENT_QUERY_PARAMS_ARRAY): AppThunk =>
  (dispatch, getState) => {
    const location = getLocation(getState());
    if (!location || !names.some((name) => name in location.query)) return;
    const url = withQuery(location.pathname, omit(location.query, names)) + location.hash;
    dispatch(replace(url, { isCorrection: true }));
  };
