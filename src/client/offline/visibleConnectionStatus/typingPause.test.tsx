/*
 * Checks that a lost connection does not cover the window while somebody is typing, by running the
 * real middleware in a store on fake time.
 */
import { fireEvent } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { createAppStore } from '../../store/createAppStore.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { socketDisconnect, socketInterruption } from '../../utils/socket/socketActions.ts';
import { selectVisibleConnectionStatus } from '../../utils/socket/socketConnectionSelector.ts';
import { visibleConnectionStatusMiddleware } from './visibleConnectionStatusMiddleware.ts';

it('covers the window only when the typing rests', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<textarea></textarea>';
  const field = document.body.firstChild as Element;
  const store = createAppStore([visibleConnectionStatusMiddleware], stateAfter(setCurrentUser({ _id: 'ada' })));
  const isCovered = () => selectVisibleConnectionStatus(store.getState()) === 'disconnected';
  store.dispatch(socketInterruption());

  // Keys come at seconds 0 to 14, each followed by a second of waiting, so the typing never rests
  // for the two seconds that count as a pause. The disconnect arrives at second 10, amid the
  // typing.
  for (let second = 0; second < 15; second++) {
    fireEvent.keyDown(field, { key: 'a' });
    vi.advanceTimersByTime(1000);
    if (second === 9) store.dispatch(socketDisconnect());
  }
  expect(isCovered()).toBe(false);

  // The last key came at second 14, so the pause is complete at 16, not yet at 15.
  vi.advanceTimersByTime(1000);
  expect(isCovered()).toBe(true);
  vi.useRealTimers();
});
