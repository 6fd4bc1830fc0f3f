/*
 * Runs the connection status through whole stories: a store is built from a state that earlier
 * actions have left, gets its steps on fake time, and is then asked for its status. The middleware
 * is real, so the table covers the states, their timers and the app's visibility together.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { electronAppSleep, electronAppWake } from '#common/electron/electronActions.ts';
import { LOGIN_SUCCESS } from '../../auth/authConstants.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { socketConnect, socketDisconnect, socketInterruption } from '../../utils/socket/socketActions.ts';
import { selectVisibleConnectionStatus } from '../../utils/socket/socketConnectionSelector.ts';
import { appBecameHidden, appBecameVisible } from '../appVisibility/appVisibilityActions.ts';
import { visibleConnectionStatusMiddleware } from './visibleConnectionStatusMiddleware.ts';

/** A number is a wait of so many seconds. */
type Step = Action | number;

const guest: Action[] = [];
const signedIn = [setCurrentUser({ _id: 'ada' })];
/**
 * What is listed here has happened before the store exists, so the middleware does not see these
 * actions, only the state they leave.
 */
const online = [...signedIn, socketConnect()];
const lost = socketInterruption();
const logout = { type: LOGOUT, force: true };

function run(before: Action[], steps: Step[]) {
  const store = createAppStore([visibleConnectionStatusMiddleware], stateAfter(...before));
  // An action that means nothing by itself comes first, so that the middleware meets the prepared
  // state before any step changes it or time passes.
  for (const step of [{ type: 'FIRST' }, ...steps]) {
    if (typeof step === 'number') vi.advanceTimersByTime(step * 1000);
    else store.dispatch(step);
  }
  return store.getState();
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// The columns are a name, the status expected, what came before the store, and the steps. The
// grace period is ten seconds, so waits of 9 and 10 stand on either side of its end. In the loss
// reported twice, 9 and 1 add up to 10 because the second report starts nothing anew; after a
// reconnection, the second 9 counts from zero. Time spent hidden does not count at all, which is
// why 60 seconds there change nothing. Sleep needs no wait to end in disconnected.
it.each<[string, string, Action[], Step[]]>([
  ['a guest', 'idle', guest, [60]],
  ['a sign-in', 'connecting', guest, [{ type: LOGIN_SUCCESS }, 9]],
  ['a start that finds no service', 'disconnected', signedIn, [10]],
  ["a window that finds the shell's socket connected", 'connected', online, [60]],
  ["a window that finds the shell's socket lost", 'interrupted', [...online, lost], []],
  ['a loss within the grace period', 'interrupted', online, [lost, 9]],
  ['a loss that lasts, reported twice', 'disconnected', online, [lost, 9, socketDisconnect(), 1]],
  ['a second loss, which has its own grace period', 'interrupted', online, [lost, 9, socketConnect(), lost, 9]],
  ['a late return', 'connected', online, [lost, 60, socketConnect(), 60]],
  ['a loss, hidden since', 'interrupted', online, [lost, 3, appBecameHidden(), 60, appBecameVisible(), 9]],
  ['a loss while hidden', 'interrupted', online, [appBecameHidden(), lost, 60]],
  ['a loss, looked at again for long', 'disconnected', online, [appBecameHidden(), lost, appBecameVisible(), 10]],
  ['sleep and waking', 'disconnected', online, [electronAppSleep(), lost, electronAppWake()]],
  ['a sign-out, which ends the wait', 'connecting', online, [lost, logout, 60]],
])('%s: %s', (_name, status, before, steps) => {
  expect(selectVisibleConnectionStatus(run(before, steps))).toBe(status);
});
