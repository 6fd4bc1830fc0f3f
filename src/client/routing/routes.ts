import { AppInitContainer } from '../app/AppInitContainer.tsx';
import { LoginSuccessRedirect, RegisterSuccessRedirect } from '../auth/authSuccessRedirects.ts';
import { LoadableAppRegister, LoadableLogin, LoadableRegister } from '../auth/modals/loadableAuthViews.ts';
import { WorkspaceInitContainer } from '../workspace/WorkspaceInitContainer.tsx';
import type { RouteRecord } from './matchRoutes.ts';
import { ROUTE_PATHS } from './routePaths.ts';
import { UnknownRoute } from './UnknownRoute.ts';

/** Shown in a modal over the current board. */
const MODAL_ROUTES: readonly RouteRecord[] = [
  { path: ROUTE_PATHS.APP_REGISTER, component: LoadableAppRegister, overlay: true },
];

/** The first match wins: the board route takes any first segment, so it belongs after the routes with fixed names. */
export const ROUTES: readonly RouteRecord[] = [
  {
    path: ROUTE_PATHS.ROOT,
    component: AppInitContainer,
    childRoutes: [
      { path: ROUTE_PATHS.LOGIN, component: LoadableLogin },
      { path: ROUTE_PATHS.LOGIN_SUCCESS, component: LoginSuccessRedirect },
      { path: ROUTE_PATHS.REGISTER, component: LoadableRegister },
      { path: ROUTE_PATHS.REGISTER_SUCCESS, component: RegisterSuccessRedirect },
      { path: '', component: WorkspaceInitContainer, childRoutes: MODAL_ROUTES },
      { path: ROUTE_PATHS.BOARD, component: WorkspaceInitContainer },
      { path: '*', component: UnknownRoute },
    ],
  },
];
