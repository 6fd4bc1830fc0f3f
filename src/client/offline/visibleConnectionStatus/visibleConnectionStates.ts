/*
 * Decides which connection status the user sees, as a state machine fed with the app's actions. On
 * entering, a state announces its key to the store; `nextState` then picks the key of the state to
 * follow, or null to stay. Connecting and interrupted are the two states that wait: each runs a
 * timer whose end is itself dispatched as an action, and that action leads on to disconnected. A
 * state must therefore clear its timer when it is left, or a late one would end a state that came
 * after it.
 */
import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELECTRON_APP_SLEEP } from '#common/electron/electronConstants.ts';
import { StateMachineState } from '#common/utils/lib/stateMachine.ts';
import { LOGIN_SUCCESS, REGISTER_SUCCESS } from '../../auth/authConstants.ts';
import { isOwnLogoutAction } from '../../auth/authUtils.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import type { AppMiddlewareApi } from '../../store/storeTypes.ts';
import {
  SOCKET_CONNECT,
  SOCKET_DISCONNECT,
  SOCKET_FORCE_DISCONNECT,
  SOCKET_INTERRUPTION,
  SOCKET_INTERRUPTION_TIMEOUT,
} from '../../utils/socket/socketConstants.ts';
import { APP_BECAME_HIDDEN, APP_BECAME_VISIBLE } from '../appVisibility/appVisibilityActions.ts';
import { selectIsAppVisible } from '../appVisibility/appVisibilitySelector.ts';
import { visibleConnectionStatusChanged } from './visibleConnectionStatusActions.ts';
import { VISIBLE_CONNECTION_STATE_TIMEOUT, VisibleConnectionStatus } from './visibleConnectionStatusConstants.ts';

const { idle, connecting, connected, interrupted, disconnected } = VisibleConnectionStatus;

const log = logger.createChannel(LoggerChannel.VISIBLE_CONNECTION_STATUS);

const isSignIn = ({ type }: AppAction) => type === LOGIN_SUCCESS || type === REGISTER_SUCCESS;
const isConnection = ({ type }: AppAction) => type === SOCKET_CONNECT;
/**
 * These two may be repaired within moments, so they lead to a grace period first.
 */
const isLoss = ({ type }: AppAction) => type === SOCKET_INTERRUPTION || type === SOCKET_DISCONNECT;
/**
 * These skip the grace period, or mark its end, and lead straight to disconnected.
 */
const isFinalLoss = ({ type }: AppAction) =>
  type === ELECTRON_APP_SLEEP || type === SOCKET_FORCE_DISCONNECT || type === VISIBLE_CONNECTION_STATE_TIMEOUT;

abstract class BaseVisibilityState extends StateMachineState<AppAction, AppMiddlewareApi> {
  override onEnter({ dispatch }: AppMiddlewareApi) {
    log.info(`Entering ${this.stateKey}`);
    // The state's key doubles as the status in the store, so the keys have to be values of
    // `VisibleConnectionStatus`.
    dispatch(visibleConnectionStatusChanged(this.stateKey as VisibleConnectionStatus));
  }

  override onExit() {
    log.info(`Exiting ${this.stateKey}`);
  }
}

/** Runs out after a grace period. That counts only while somebody is looking, and starts anew when they come back. */
abstract class BaseTimerVisibilityState extends BaseVisibilityState {
  #timerId: ReturnType<typeof setTimeout> | undefined;

  override onEnter(store: AppMiddlewareApi) {
    // The timer starts first, so that it is cleared even if the announcement leads straight out of this state.
    if (selectIsAppVisible(store.getState())) this.#startConnectingTimer(store);
    super.onEnter(store);
  }

  /**
   * Hiding the app drops the time already waited. With a grace period of ten seconds, a loss seen
   * for three, then hidden, then seen for nine is still interrupted.
   */
  override onAction({ type }: AppAction, store: AppMiddlewareApi) {
    if (type === APP_BECAME_VISIBLE) this.#startConnectingTimer(store);
    else if (type === APP_BECAME_HIDDEN) this.#clearConnectingTimeout();
  }

  override onExit() {
    this.#clearConnectingTimeout();
    super.onExit();
  }

  #startConnectingTimer({ dispatch }: AppMiddlewareApi) {
    // Becoming visible may find a timer running. Without this, the older one would go on unowned
    // and could no longer be cleared.
    this.#clearConnectingTimeout();
    log.info(`- starting ${this.stateKey} timer`);
    // The timer does not change the state itself. Its action goes through the store, and
    // `nextState` treats it like any other final loss.
    this.#timerId = setTimeout(() => {
      log.info(`- dispatching ${this.stateKey} timeout action`);
      dispatch({ type: VISIBLE_CONNECTION_STATE_TIMEOUT });
    }, SOCKET_INTERRUPTION_TIMEOUT);
  }

  #clearConnectingTimeout() {
    log.info(`- clearing ${this.stateKey} timeout`);
    clearTimeout(this.#timerId);
  }
}

/**
 * Nobody is signed in here, so losses and timeouts are ignored. A socket that connects counts even
 * without a sign-in seen first.
 */
export class IdleState extends BaseVisibilityState {
  static override readonly stateKey = idle;

  nextState(action: AppAction) {
    if (isConnection(action)) return connected;
    return isSignIn(action) ? connecting : null;
  }
}

export class ConnectingState extends BaseTimerVisibilityState {
  static override readonly stateKey = connecting;

  nextState(action: AppAction) {
    if (isOwnLogoutAction(action)) return idle;
    if (isConnection(action)) return connected;
    // Leaving for interrupted clears this timer and starts another, so the loss gets a whole grace
    // period of its own.
    if (isLoss(action)) return interrupted;
    return isFinalLoss(action) ? disconnected : null;
  }
}

export class ConnectedState extends BaseVisibilityState {
  static override readonly stateKey = connected;

  /**
   * No timer runs in this state, so a loss first has to pass through interrupted, unless it is a
   * final one.
   */
  nextState(action: AppAction) {
    if (isOwnLogoutAction(action)) return idle;
    if (isLoss(action)) return interrupted;
    return isFinalLoss(action) ? disconnected : null;
  }
}

export class InterruptedState extends BaseTimerVisibilityState {
  static override readonly stateKey = interrupted;

  /**
   * A further loss gives null and so does not extend the wait: lost at 0 and reported again at 9
   * seconds, it still runs out at 10. A sign-in, though, starts a new wait as connecting.
   */
  nextState(action: AppAction) {
    if (isOwnLogoutAction(action)) return idle;
    if (isConnection(action)) return connected;
    if (isSignIn(action)) return connecting;
    return isFinalLoss(action) ? disconnected : null;
  }
}

/**
 * Has no timer and stays however long it takes, until the socket connects or somebody signs in.
 * Later losses do not soften it back to interrupted.
 */
export class DisconnectedState extends BaseVisibilityState {
  static override readonly stateKey = disconnected;

  nextState(action: AppAction) {
    if (isConnection(action)) return connected;
    return isSignIn(action) ? connecting : null;
  }
}
