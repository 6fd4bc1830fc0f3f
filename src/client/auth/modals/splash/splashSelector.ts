import { isCurrentBoardFetched, isCurrentBoardFetching } from '#client/element/board/boardSelector.ts';
import { selectIsMobileOrTablet } from '#client/platform/platformSelector.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';

const VALID_SPLASH_PATHNAMES = new Set<string>([
  ROUTE_PATHS.ROOT,
  ROUTE_PATHS.LOGIN,
  ROUTE_PATHS.REGISTER,
  ROUTE_PATHS.FORGOTTEN_PASSWORD,
]);

export const selectIsSplashVisible = (state: RootState, { pathname }: { pathname: string }) =>
  selectIsMobileOrTablet(state) &&
  getCurrentUserIsGuest(state) &&
  !isCurrentBoardFetching(state) &&
  !isCurrentBoardFetched(state) &&
  VALID_SPLASH_PATHNAMES.has(pathname);
