import type { RootState } from '../store/storeTypes.ts';
import type { LocationQuery, RouteLocation } from './locationUtils.ts';
import { ROUTE_QUERY_KEYS } from './routingConstants.ts';

const NO_QUERY: LocationQuery = {};

/** Null until the history is bound to the store. */
export const getLocation = (state: RootState): RouteLocation | null => state.get('routing').locationBeforeTransitions;

export const getLocationPathname = (state: RootState) => getLocation(state)?.pathname ?? '/';

export const getLocationQuery = (state: RootState) => getLocation(state)?.query ?? NO_QUERY;

export const getUrlPermissionId = (state: RootState) => getLocationQuery(state)[ROUTE_QUERY_KEYS.PERMISSION];
