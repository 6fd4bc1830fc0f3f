import { pick } from 'es-toolkit';
import { type ReactElement, useMemo } from 'react';
import { useAppSelector } from '../store/storeHooks.ts';
import { matchRoutes, type RouteRecord, type RouteViewProps } from './matchRoutes.ts';
import { getParamNames } from './pathPattern.ts';
import { RouterContext, type RouterState } from './routerHooks.ts';
import { getLocation } from './routingSelector.ts';

// The elements carry no keys: a view that two routes share stays mounted from one to the other.
const nestViews = (routerState: RouterState) =>
  routerState.routes.reduceRight<ReactElement<RouteViewProps> | undefined>((child, route) => {
    const View = route.component;
    if (!View) return child;
    const routeParams = pick(routerState.params, getParamNames(route.path ?? ''));
    return (
      <View {...routerState} route={route} routeParams={routeParams}>
        {child}
      </View>
    );
  }, undefined);

/** Draws the routes that match the store's location. */
export function Router({ routes }: { routes: readonly RouteRecord[] }) {
  const location = useAppSelector(getLocation);
  const pathname = location?.pathname;
  const match = useMemo(() => (pathname === undefined ? null : matchRoutes(routes, pathname)), [routes, pathname]);

  return useMemo(() => {
    if (!location || !match) return null;
    const routerState = { ...match, location };
    return <RouterContext value={routerState}>{nestViews(routerState)}</RouterContext>;
  }, [location, match]);
}
