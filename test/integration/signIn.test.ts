/*
 * Takes the client's store through sign-up, sign-in, sign-out and the loading of an account,
 * against a service started for these tests. One store with its middleware and history serves all
 * tests, so what a test leaves in it is there for the next. Before each test the old token is
 * dropped and a new account registered, which leaves the client signed in. Results are read
 * through the store's selectors, except where the session on the service itself is in question.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { login, register } from '#client/auth/authActions.ts';
import { simpleLogout } from '#client/auth/authLogoutActions.ts';
import { getCurrentUserToken, removeCurrentUserToken, setCurrentUserToken } from '#client/auth/authService.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { hostGlobals } from '#client/platform/environment.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { getLocation } from '#client/routing/routingSelector.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { getMiddleware } from '#client/store/getMiddleware.ts';
import { createStoreHistory } from '#client/store/history.ts';
import { fetchAppInitialisation, initialiseCurrentUser } from '#client/user/currentUserInitialisation.ts';
import { getCurrentUser, getCurrentUserIsGuest, getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { fetchUsersById } from '#client/user/userService.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { getDisplayName } from '#client/user/userUtil.ts';
import { createClientConfig } from '#common/config/clientConfig.ts';
import { startServiceProcess } from '../support/serviceProcess.ts';

const service = await startServiceProcess();
afterAll(service.dispose);

// This has to stand before the first dispatch, because the client finds the service through it.
hostGlobals.__clientconf = createClientConfig({ appOrigin: service.origin, filesOrigin: service.origin });
const store = createAppStore(getMiddleware());
const { dispatch, getState } = store;
createStoreHistory(store);

const password = 'correct horse';
let email: string;

beforeEach(async () => {
  removeCurrentUserToken();
  // The service keeps its accounts from one test to the next, so each needs an address that has
  // not been registered yet.
  email = `${randomUUID()}@example.com`;
  await dispatch(register({ givenName: 'Ann', familyName: 'Ash', email, password, agreeToTerms: true }));
});

it('signs up and loads the account with its boards', async () => {
  const { initialised } = await dispatch(fetchAppInitialisation(0));

  expect(getCurrentUser(getState()).toJS()).toMatchObject({ email, isGuest: false, authenticated: true });
  expect(initialised).toHaveProperty('appInit');
  expect(getElements(getState()).keySeq().toArray()).toContain(getCurrentUserRootBoardId(getState()));
});

it('ends the session on the service when signing out', async () => {
  // The header is built before the sign-out, so that the later requests carry the very token that
  // must be refused. A request without a token would say nothing about the session.
  const headers = { Authorization: `Bearer ${getCurrentUserToken()}` };
  dispatch(simpleLogout());

  // The sign-out is not awaited, and the service may accept the token for a moment longer, so the
  // question is repeated until the answer is 401.
  await expect.poll(async () => (await fetch(`${service.origin}/api/users/me`, { headers })).status).toBe(401);
});

it('stays signed out when the record arrives after the sign-out', async () => {
  const loading = dispatch(initialiseCurrentUser());
  // One turn of the event loop lets the loading get under way before the sign-out. Awaiting the
  // loading here instead would leave nothing to arrive late.
  await new Promise(setImmediate);
  dispatch(simpleLogout());
  await loading;

  expect(getCurrentUserIsGuest(getState())).toBe(true);
});

it('leads from an ended session through sign-in back to the board and its link', async () => {
  dispatch(navigateToUrl('/board?p=link'));
  // The service knows no session by this token, so the loading must drop it and lead to the
  // sign-in page.
  setCurrentUserToken('ended');
  await dispatch(initialiseCurrentUser());
  expect([getCurrentUserToken(), getLocation(getState())?.pathname]).toEqual([null, '/login']);

  // The failed attempt comes in between on purpose: it must leave the guest a guest and must not
  // lose the board that the second attempt returns to.
  await expect(dispatch(login(email, 'wrong password'))).rejects.toMatchObject({ response: { status: 401 } });
  expect(getCurrentUserIsGuest(getState())).toBe(true);

  await dispatch(login(email, password));
  expect(getLocation(getState())).toMatchObject({ pathname: '/board', search: '?p=link' });
});

it('names a user to a guest', async () => {
  // The id is read before the sign-out, after which the current user is the guest.
  const userId = getCurrentUser(getState()).get('_id');
  dispatch(simpleLogout());
  await dispatch(fetchUsersById([userId]));

  // The name is put together from the given name and the family name of the registration.
  expect(getDisplayName(getUsers(getState()).get(userId))).toBe('Ann Ash');
});
