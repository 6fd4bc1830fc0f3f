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

export const navigateBack = () => go(-1);

export const navigateForward = () => go(1);

/** Goes back over pages that are being closed, however often it is asked for until they are gone. */
export const leavePages = (pages: number) =>
  ({ type: CALL_HISTORY_METHOD, payload: { method: 'leave', pages } }) as const;

type HistoryRequestAction = ReturnType<typeof push | typeof replace | typeof go | typeof leavePages>;
export type HistoryRequest = HistoryRequestAction['payload'];

export const isHistoryRequest = (action: { type: string }): action is HistoryRequestAction =>
  action.type === CALL_HISTORY_METHOD;
