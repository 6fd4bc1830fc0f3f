import { UnsecuredJWT } from 'jose';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { isHistoryRequest } from '../routing/routingActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { setPermissionToken } from '../utils/permissions/permissionsActions.ts';
import { setTemporarilyDisableGuestRegistrationForm, showGuestAppRegistrationForm } from './guestNavigationActions.ts';

const token = new UnsecuredJWT({ permissionId: 'link', aclId: 'p_link', boardId: 'board' }).encode();
const onPublishedBoard = stateAfter(
  loadTestElements({ id: 'board', elementType: 'BOARD', location: undefined, acl: { p_link: 9 } }),
  setPermissionToken({ token }),
  currentBoardIdSet({ boardId: 'board' }),
);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['the click that closes a popup', 'pointerup', 0, 0],
  ['the next one', 'pointerup', 100, 1],
  ['the next one, after a swipe has closed it', 'pointercancel', 100, 1],
])('asks a guest to sign up at %s (%s, %i ms): %i', async (_name, release, pause, expected) => {
  let requests = 0;
  const countRequests: AppMiddleware = () => (next) => (action) => {
    if (isHistoryRequest(action)) requests++;
    return next(action);
  };
  const store = createAppStore([createThunkMiddleware(), countRequests], onPublishedBoard);
  vi.spyOn(document.body, 'matches').mockReturnValue(true);

  setTemporarilyDisableGuestRegistrationForm(false);
  window.dispatchEvent(new Event(release));
  vi.advanceTimersByTime(pause);
  void store.dispatch(showGuestAppRegistrationForm());
  await vi.runAllTimersAsync();
  expect(requests).toBe(expected);
});
