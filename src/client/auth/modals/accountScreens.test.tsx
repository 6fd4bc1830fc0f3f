/*
 * Runs the account screens through the real router and store, with only the HTTP layer replaced. A
 * test queues the service's answers, visits an address, acts as the user would and reads what the
 * screen says. The queue is used up in the order of the requests, so answers must be queued in
 * that order too. Tests for a signed-in user answer by address and method instead. The last tables
 * check messages that come from the address or query alone.
 */
import { act, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import * as environment from '../../platform/environment.ts';
import { Router } from '../../routing/Router.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { getMiddleware } from '../../store/getMiddleware.ts';
import { createStoreHistory, history } from '../../store/history.ts';
import { EmailVerificationFailureModal } from '../../user/account/emailVerification/EmailVerificationFailureModal.tsx';
import { VerifyEmailModal } from '../../user/account/emailVerification/VerifyEmailModal.tsx';
import { http } from '../../utils/services/http/http.ts';
import { removeCurrentUserToken, setCurrentUserToken } from '../authService.ts';
import { getSocialOauthError } from '../social/socialOauthError.ts';
import { ChangePasswordRoot } from './changePassword/ChangePasswordRoot.tsx';
import { ForgottenPasswordModal } from './forgottenPassword/ForgottenPasswordModal.tsx';
import { Login } from './login/Login.tsx';
import { Register } from './register/Register.tsx';

vi.mock('../../utils/services/http/http.ts');

// With `spy`, the real functions keep working until a test overrides one of them.
vi.mock('../../platform/environment.ts', { spy: true });

/**
 * Several screens are registered together because some tests follow a link from one to another.
 */
const ROUTES = [
  { path: ROUTE_PATHS.REGISTER, component: Register },
  { path: ROUTE_PATHS.VERIFY_EMAIL, component: VerifyEmailModal },
  { path: ROUTE_PATHS.LOGIN, component: Login },
  { path: ROUTE_PATHS.FORGOTTEN_PASSWORD, component: ForgottenPasswordModal },
  { path: ROUTE_PATHS.CHANGE_PASSWORD, component: ChangePasswordRoot },
  { path: ROUTE_PATHS.VERIFICATION_FAILURE, component: EmailVerificationFailureModal },
];

function visit(url: string) {
  history.replace(url);
  const store = createAppStore(getMiddleware());
  createStoreHistory(store);
  render(
    <Provider store={store}>
      <Router routes={ROUTES} />
    </Provider>,
  );
}

/**
 * Serves one request only. The next one needs an answer of its own.
 */
const answer = (data = {}) => vi.mocked(http, { partial: true }).mockResolvedValueOnce({ data });
/**
 * Has the shape of a failed request: the screens find the status in `response`, and the message,
 * code or field details in `response.data.error`.
 */
const refuse = (status: number, error = {}) =>
  vi.mocked(http).mockRejectedValueOnce({ response: { status, data: { error } } });

// Drops answers that an earlier test left unused, along with its recorded calls. `void` keeps
// Vitest from taking the returned mock for a cleanup function.
beforeEach(() => void vi.mocked(http).mockReset());

it('lets a failed request for a link be made again, with the address still there', async () => {
  refuse(503);
  visit('/forgotten-password');
  await userEvent.type(screen.getByLabelText('Email address'), 'Mira@example.com{Enter}');
  await screen.findByText('503');

  answer();
  await userEvent.click(screen.getByText('Send another link'));
  // Nothing is typed again before this click, so the request can succeed only if the form has kept
  // the address.
  await userEvent.click(screen.getByRole('button', { name: 'Send reset link' }));
  await screen.findByText('Mira@example.com');
  // The screen shows the address as it was typed, while the request carries it in lower case.
  expect(http).toHaveBeenLastCalledWith(expect.objectContaining({ data: { email: 'mira@example.com' } }));
});

it('gives a new code a fresh start, and follows the service from the form to its expiry', async () => {
  refuse(400);
  visit('/change-password?code=../../users/me');
  await screen.findByText('The code provided is invalid');
  // The slashes are encoded, so a code such as `../../users/me` cannot point the request at
  // another route.
  expect(http).toHaveBeenLastCalledWith({ url: 'auth/password/code/..%2F..%2Fusers%2Fme' });

  // Queued before the address changes, because the new code is checked as soon as the screen sees
  // it.
  answer({ email: 'mira@example.com' });
  act(() => history.push('/change-password?code=fresh'));
  // A 400 with field details belongs to the password, not to the code, so the form stays open for
  // another try.
  refuse(400, { code: 'INVALID', details: { password: { type: 'ERROR', message: 'Too common' } } });
  await userEvent.type(await screen.findByLabelText('Password'), 'secret{Enter}');
  await screen.findByText('Too common');

  // A 410 at submit means that the code ran out while the form was open, and the message differs
  // from the one for an invalid code.
  refuse(410);
  await userEvent.type(screen.getByLabelText('Password'), '!{Enter}');
  await screen.findByText('This code has expired.');
});

it('says in the desktop window that another service is not set up, after a refused login too', async () => {
  refuse(401, { message: 'Wrong password' });
  visit('/login');
  // The field may start out with an address typed earlier, and typing would only add to it.
  await userEvent.clear(await screen.findByLabelText('Email address'));
  await userEvent.type(screen.getByLabelText('Email address'), 'mira@example.com');
  await userEvent.type(screen.getByLabelText('Password'), 'secret{Enter}');
  await screen.findByText('Wrong password');
  // Any object counts as the desktop window, even an empty one. It is put in place only after the
  // refused login, whose message is already on the screen.
  vi.spyOn(environment, 'getDesktopIntegration').mockReturnValue({} as never);
  await userEvent.click(screen.getByRole('button', { name: 'Log in with Google' }));
  await screen.findByText(/it is not set up here/);
});

it('leads from a used link to the form for another one', async () => {
  refuse(400);
  visit('/change-password?code=used');
  await userEvent.click(await screen.findByText('Reset your password again'));
  await screen.findByRole('button', { name: 'Send reset link' });
});

/**
 * The plain case: nobody has signed up with the address, and the invitation holds for that address
 * only.
 */
const INVITATION = { email: 'second@example.com', hasAccount: false, isForOthers: false };

it('asks for the log-in, or for a new password, when somebody has signed up with the invited address', async () => {
  answer({ ...INVITATION, hasAccount: true });
  visit('/register?inviteCode=code');
  await screen.findByRole('link', { name: 'choose a new password' });
  // No address field means that the sign-up form has given way to the two links.
  expect(screen.queryByLabelText('Email address')).toBeNull();
  await userEvent.click(screen.getByRole('link', { name: 'Log in' }));
  // The invited address is carried over to the login form, so it need not be typed again.
  expect(screen.getByLabelText('Email address')).toHaveProperty('value', INVITATION.email);
});

describe('for somebody who is logged in', () => {
  // Answers by address and method, since a signed-in visit asks for the user as well as the
  // invitation, and the order of the two should not matter. Every POST is refused, which shows
  // that a button really sent one.
  const answerFor = (email: string, invitation: object) =>
    vi.mocked(http, { partial: true }).mockImplementation(async ({ url, method }) => {
      if (url === 'users/me') return { data: { user: { _id: 'ann', email, clientId: 'client' } } };
      if (method === METHODS.POST) throw { response: { status: 403, data: { error: { message: 'Too late' } } } };
      return { data: invitation };
    });
  beforeEach(() => {
    // An empty desktop integration left by an earlier test would make `setCurrentUserToken` fail,
    // as it calls a method on whatever integration it finds.
    vi.mocked(environment.getDesktopIntegration).mockReset();
    setCurrentUserToken('secret');
  });
  afterEach(removeCurrentUserToken);

  // The signed-in address decides first: a match may accept. Another account may open the board
  // only when `isForOthers` is true. Otherwise the invitation is of no use to it, and only its own
  // boards are offered.
  it.each([
    [INVITATION.email, INVITATION, 'Accept the invitation'],
    ['other@example.com', { ...INVITATION, isForOthers: true }, 'Open the board with this account'],
    ['other@example.com', INVITATION, 'Go to your boards'],
  ])('%s, the invitation %j offers: %s', async (email, invitation, label) => {
    answerFor(email, invitation);
    visit('/register?inviteCode=code');
    const button = await screen.findByRole('button', { name: label });
    // This button accepts nothing, so there is no refusal to wait for.
    if (label.startsWith('Go')) return;
    await userEvent.click(button);
    await screen.findByText('Too late');
  });

  it('says that an address belongs to another account than theirs', async () => {
    // The user's address is the only data that counts here. The 403 for the POST is what brings up
    // the offer to change accounts.
    answerFor('other@example.com', {});
    visit('/verify-email?code=code');
    await userEvent.click(await screen.findByRole('button', { name: 'Verify email' }));
    await screen.findByRole('button', { name: 'Log in to that account' });
  });
});

it.each([
  ['/change-password', 'A code must be provided'],
  ['/verification-failure?errorCode=3&email=100%25@example.com', "The user '100%@example.com' no longer exists"],
  ['/verification-failure?errorCode=2x', 'The verification code was not valid.'],
  ['/verification-failure', 'An unknown error occurred.'],
])('%s says: %s', (url, text) => {
  visit(url);
  expect(document.body.textContent).toContain(text);
});

// `access_denied` gives no message at all. The query can be written by anybody, so an unknown
// `provider` is not repeated on the screen: the fourth row falls back to Google, while the known
// name Apple is used.
it.each([
  [{ error: 'access_denied', email: 'a@b.c' }, undefined],
  [{ error: 'unregistered_user', email: 'a@b.c' }, 'The email a@b.c is not registered'],
  [{ error: 'unregistered_user' }, 'That email is not registered'],
  [{ error: 'odd', provider: 'call 555-0100 for your' }, 'Something went wrong during Google sign in'],
  [
    { error: 'email_conflict', provider: 'Apple', 'original-email': 'a', 'new-email': 'b' },
    expect.stringContaining('Your Apple Sign In email has changed, from "a" to "b"'),
  ],
])('tells of the outside sign-in that came back with %j', (query, message) => {
  // `toEqual` is needed for the row with `stringContaining`, which `toBe` would compare by
  // identity.
  expect(getSocialOauthError(query)?.message).toEqual(message);
});
