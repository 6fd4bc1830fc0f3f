import type { RouteLocation } from './locationUtils.ts';
import type { LocationChangeAction } from './routingActions.ts';
import { LOCATION_CHANGE } from './routingConstants.ts';

type RoutingState = { readonly locationBeforeTransitions: RouteLocation | null };

const initialState: RoutingState = { locationBeforeTransitions: null };

export const routerReducer = (state: RoutingState = initialState, action: LocationChangeAction): RoutingState =>
  action.type === LOCATION_CHANGE ? { locationBeforeTransitions: action.payload } : state;
