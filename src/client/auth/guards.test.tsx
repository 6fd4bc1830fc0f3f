/*
 * Checks where the route guards send a visitor, and when they show what they guard. Each test puts
 * the browser history at a guarded address, renders a guard over a real store, and then compares
 * the address and the visible text. Loading the user is mocked, so a test decides which role the
 * service would report.
 */
import { act, render, screen } from '@testing-library/react';
import type { ComponentProps, ReactNode } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createAppStore } from '../store/createAppStore.ts';
import { getMiddleware } from '../store/getMiddleware.ts';
import { createStoreHistory, history } from '../store/history.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { initialiseCurrentUser } from '../user/currentUserInitialisation.ts';
import { AuthenticatedContainer } from './AuthenticatedContainer.tsx';
import { removeCurrentUserToken, setCurrentUserToken } from './authService.ts';
import { RequiredUserRoleContainer } from './RequiredUserRoleContainer.tsx';

vi.mock('../user/currentUserInitialisation.ts');

const GUARDED_URL = '/admin?p=link';
const getAddress = () => history.location.pathname + history.location.search;

/**
 * The address is set before the store is made and tied to the history, so the guards start out
 * from the guarded page.
 */
function visit(view: ReactNode) {
  history.replace(GUARDED_URL);
  const store = createAppStore(getMiddleware());
  createStoreHistory(store);
  render(<Provider store={store}>{view}</Provider>);
  return store;
}

// `void` matters: Vitest runs a function returned from `beforeEach` as a cleanup, and a spy is a
// function.
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
// The token outlives a test in storage or in the module, and would make the next visitor look
// signed in.
afterEach(removeCurrentUserToken);

// The whole guarded address, query included, is encoded into `from`. In the last row,
// `//elsewhere.example` would name another host, so the visitor gets the login page instead, and
// the empty `redirectParams` leave out `from`.
it.each<[ComponentProps<typeof AuthenticatedContainer>, string]>([
  [{}, '/login?from=%2Fadmin%3Fp%3Dlink'],
  [{ redirectToRegister: true }, '/register?from=%2Fadmin%3Fp%3Dlink'],
  [{ redirectToUrl: '/welcome' }, '/welcome'],
  [{ redirectToUrl: '//elsewhere.example', redirectParams: {} }, '/login'],
])('with %j a visitor without a token is sent to %s', (props, url) => {
  visit(<AuthenticatedContainer {...props}>Secret</AuthenticatedContainer>);
  expect(getAddress()).toBe(url);
  expect(screen.queryByText('Secret')).toBeNull();
});

it.each([
  ['STAFF', 'STAFF', GUARDED_URL, true],
  // The record that the device has kept is older than the role.
  ['USER', 'STAFF', GUARDED_URL, true],
  ['USER', 'USER', '/home', false],
] as const)('leads a user who was %s here, and is %s by now, to %s', async (known, role, url, isShown) => {
  setCurrentUserToken('token');
  const setRole = (value: typeof role) => setCurrentUser({ _id: 'mira', role: value, rootBoardId: 'home' });
  // Gives back a thunk, so the fresh role reaches the store only when the code under test
  // dispatches it.
  vi.mocked(initialiseCurrentUser).mockReturnValue(async (dispatch) => void dispatch(setRole(role)));
  const store = visit(
    <AuthenticatedContainer>
      <RequiredUserRoleContainer requiredRoles={['ADMIN', 'STAFF']}>Secret</RequiredUserRoleContainer>
    </AuthenticatedContainer>,
  );
  // With a token but no user record yet, the guards neither show the content nor send anybody
  // away.
  expect(screen.queryByText('Secret')).toBeNull();
  expect(getAddress()).toBe(GUARDED_URL);

  // The kept record arrives first. A `USER` in it must not be turned away until the fresh role is
  // in: the second row ends up on the page, the third on the root board.
  await act(async () => void store.dispatch(setRole(known)));
  expect(getAddress()).toBe(url);
  expect(screen.queryByText('Secret') !== null).toBe(isShown);
});
