import type { NavigationState, RouteLocation } from './locationUtils.ts';
import { CALL_HISTORY_METHOD, LOCATION_CHANGE } from './routingConstants.ts';

export const locationChanged = (location: RouteLocation) => ({ type: LOCATION_CHANGE, payload: location }) as const;

export type LocationChangeAction = ReturnType<typeof locationChanged>;

// History requests are plain records, so that the shell's menu can send them over the bridge.
export const push = (url: string, state?: NavigationState) =>
  ({ type: CALL_HISTORY_METHOD, payload: { method: 'push', url, state } }) as const;

export const replace = (url: string, state?: NavigationState) =>
  ({ type: CALL_HISTORY_METHOD, payload: { method: 'replace', url, state } }) as const;

const go = (steps: number) => ({ type: CALL_HISTORY_METHOD, payload: { method: 'go', steps } }) as const;

export const navigateBack = (steps = 1) => go(-steps);

export const navigateForward = () => go(1);

type HistoryRequestAction = ReturnType<typeof push | typeof replace | typeof go>;

export const isHistoryRequest = (action: { type: string }): action is HistoryRequestAction =>
  action.type === CALL_HISTORY_METHOD;
