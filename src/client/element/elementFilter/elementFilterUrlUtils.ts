import { compact } from 'es-toolkit';
import type { LocationQuery } from '../../routing/locationUtils.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { ELEMENT_FILTER_TYPES, type ElementFilter } from './elementFilterConstants.ts';

/** The filter in the address. Empty when there is none. */
export function getQueryElementFilter(urlQuery: LocationQuery): ElementFilter {
  const query = urlQuery[ROUTE_QUERY_KEYS.FILTER_QUERY]?.trim();
  const ids = compact(urlQuery[ROUTE_QUERY_KEYS.FILTER_IDS]?.split(',') ?? []);
  const context = urlQuery[ROUTE_QUERY_KEYS.FILTER_CONTEXT];

  return {
    ...(query && { type: ELEMENT_FILTER_TYPES.SEARCH, query }),
    ...(ids.length > 0 && { ids }),
    ...(context && { context }),
  };
}
