import type { RouteLocation } from './locationUtils.ts';
import type { LocationChangeAction } from './routingActions.ts';
import { LOCATION_CHANGE } from './routingConstants.ts';

type RoutingState = { readonly locationBeforeTransitions: RouteLocation | null };

const initialState: RoutingState = { locationBeforeTransitions: null };

// Logging out rebuilds the whole state, but the window stays on its page: the location is kept outside the state too.
let previousLocationBeforeTransitions: RouteLocation | null = null;

export function routerReducer(state: RoutingState = initialState, action: LocationChangeAction): RoutingState {
  if (action.type === LOCATION_CHANGE) {
    previousLocationBeforeTransitions = action.payload;
    return { locationBeforeTransitions: action.payload };
  }
  if (state === initialState && previousLocationBeforeTransitions) {
    return { locationBeforeTransitions: previousLocationBeforeTransitions };
  }
  return state;
}
