import { Map as ImMap, type MapOf } from 'immutable';
import type { CurrentUserAction } from './currentUserActions.ts';
import {
  CURRENT_USER_INCREMENT_TICK,
  CURRENT_USER_REPLACE_CLIENT_ID,
  CURRENT_USER_SET,
  NULL_CLIENT_ID,
} from './currentUserConstants.ts';

type ClientDataState = MapOf<{ clientId: string; clientTick: number }>;

export const createClientData = (clientId = NULL_CLIENT_ID, clientTick = 0): ClientDataState =>
  ImMap({ clientId, clientTick });

const initialState = createClientData();

export function clientDataReducer(state: ClientDataState = initialState, action: CurrentUserAction): ClientDataState {
  switch (action.type) {
    case CURRENT_USER_SET:
      return createClientData(action.user.clientId, action.user.clientTick);
    case CURRENT_USER_INCREMENT_TICK:
      return state.set('clientTick', state.get('clientTick') + action.count);
    case CURRENT_USER_REPLACE_CLIENT_ID:
      return action.foreignIds.includes(state.get('clientId')) ? state.set('clientId', action.clientId) : state;
    default:
      return state;
  }
}
