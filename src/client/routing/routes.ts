import { App } from '../app/App.tsx';
import type { RouteRecord } from './matchRoutes.ts';
import { ROUTE_PATHS } from './routePaths.ts';

/** The first match wins: the board route takes any first segment, so it belongs after the routes with fixed names. */
export const ROUTES: readonly RouteRecord[] = [
  {
    path: ROUTE_PATHS.ROOT,
    component: App,
    childRoutes: [{ path: '*' }],
  },
];
