import { StateMachine } from '#common/utils/lib/stateMachine.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { selectHasSocketLostConnection, selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import {
  ConnectedState,
  ConnectingState,
  DisconnectedState,
  IdleState,
  InterruptedState,
} from './visibleConnectionStates.ts';

const STATES = [IdleState, ConnectingState, ConnectedState, InterruptedState, DisconnectedState];

/** The socket of a desktop window is the shell's, and may have come and gone before this page was loaded. */
function getInitialState(state: RootState) {
  if (selectIsSocketConnected(state)) return ConnectedState;
  if (getCurrentUserIsGuest(state)) return IdleState;
  return selectHasSocketLostConnection(state) ? InterruptedState : ConnectingState;
}

/** A new status reaches the reducers before the action that caused it. */
export const visibleConnectionStatusMiddleware: AppMiddleware = (store) => {
  const machine = new StateMachine(STATES, getInitialState(store.getState()));

  return (next) => (action) => {
    machine.onAction(action, store);
    return next(action);
  };
};
