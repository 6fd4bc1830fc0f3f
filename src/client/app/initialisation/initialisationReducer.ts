import { Map as ImMap } from 'immutable';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { socketConnect } from '../../utils/socket/socketActions.ts';
import { SOCKET_CONNECT } from '../../utils/socket/socketConstants.ts';
import type { appSetInitialised } from './initialisationActions.ts';
import { APP_SET_INITIALISED, INITIALISATION_STEPS } from './initialisationConstants.ts';

/** When each start-up step was last completed; 0 means never. */
type InitialisationState = ImMap<string, number>;

const initialState: InitialisationState = ImMap<string, number>(INITIALISATION_STEPS.map((step) => [step, 0])).set(
  'pageLoad',
  getCurrentTime(),
);

export function initialisationReducer(
  state = initialState,
  action: ReturnType<typeof appSetInitialised | typeof socketConnect>,
): InitialisationState {
  switch (action.type) {
    case APP_SET_INITIALISED:
      return state.merge(Object.keys(action.details).map((step) => [step, action.timestamp] as const));
    case SOCKET_CONNECT:
      return state.set('socketConnection', action.timestamp);
    default:
      return state;
  }
}
