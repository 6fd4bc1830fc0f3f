import { createContext, useContext } from 'react';
import type { RouteLocation } from './locationUtils.ts';
import type { RouteMatch } from './matchRoutes.ts';

export type RouterState = RouteMatch & { location: RouteLocation };

export const RouterContext = createContext<RouterState | null>(null);

function useRouterState(): RouterState {
  const routerState = useContext(RouterContext);
  if (!routerState) throw new Error('Route hooks work only in views below the Router');
  return routerState;
}

export const useLocation = () => useRouterState().location;
export const useParams = () => useRouterState().params;
