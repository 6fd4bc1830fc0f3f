import { lazyView } from '#client/routing/lazyView.tsx';
import type { RouteRecord } from '#client/routing/matchRoutes.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { MobileComponentSwitch } from '#client/structural/MobileComponentSwitch.tsx';

export const LoadableAccountModalRoot = lazyView(() => import('./AccountModalRoot.tsx'), 'AccountModalRoot');
const LoadableAccountModalSheet = lazyView(() => import('./AccountModalSheet.tsx'), 'AccountModalSheet');

/** The table of pages comes with the modal's code, so the route takes any path and the modal looks it up. */
export const ACCOUNT_ROUTE: RouteRecord = {
  path: `${ROUTE_PATHS.ACCOUNT}/:page?/:subPage?`,
  component: MobileComponentSwitch(LoadableAccountModalRoot, LoadableAccountModalSheet),
};
