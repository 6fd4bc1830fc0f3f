import { Map as ImMap } from 'immutable';
import type { Action } from '#common/actions/actionTypes.ts';
import {
  APP_END_CURRENT_BOARD_REFRESH,
  APP_START_CURRENT_BOARD_REFRESH,
} from './appServerReconnectionStatusConstants.ts';

const initialState = ImMap<{ isRefreshingCurrentBoard: boolean }>({ isRefreshingCurrentBoard: false });

export function appServerReconnectionReducer(state = initialState, { type }: Action) {
  if (type === APP_START_CURRENT_BOARD_REFRESH) return state.set('isRefreshingCurrentBoard', true);
  return type === APP_END_CURRENT_BOARD_REFRESH ? state.set('isRefreshingCurrentBoard', false) : state;
}
