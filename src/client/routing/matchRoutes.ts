import type { ComponentType, ReactElement } from 'react';
import type { RouteLocation } from './locationUtils.ts';
import { matchPath, type RouteParams } from './pathPattern.ts';

export type RouteRecord = {
  /**
   * Continues the parent's path, unless it starts with "/". An empty path is the parent's index page;
   * a record without a path only wraps its children.
   */
  path?: string;
  component?: ComponentType<RouteViewProps>;
  childRoutes?: readonly RouteRecord[];
  /** Free fields for the views that read the record, such as `overlay` or `noTransition`. */
  [field: string]: unknown;
};

export type RouteMatch = {
  /** Outermost first. */
  routes: readonly RouteRecord[];
  params: RouteParams;
};

export type RouteViewProps = RouteMatch & {
  location: RouteLocation;
  route: RouteRecord;
  /** The parameters that this record's own path names. */
  routeParams: RouteParams;
  /** The view of the matched child route. */
  children?: ReactElement<RouteViewProps>;
};

/** The first match in the order of the table; a record's children come before the record itself. */
export function matchRoutes(routes: readonly RouteRecord[], pathname: string, parentPattern = ''): RouteMatch | null {
  for (const route of routes) {
    const { path, childRoutes = [] } = route;
    const pattern = path?.startsWith('/') ? path : `${parentPattern}/${path ?? ''}`;

    const childMatch = matchRoutes(childRoutes, pathname, pattern);
    if (childMatch) return { routes: [route, ...childMatch.routes], params: childMatch.params };

    const params = path === undefined ? null : matchPath(pattern, pathname);
    if (params) return { routes: [route], params };
  }
  return null;
}
