import { act, render, screen } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { Provider } from 'react-redux';
import { beforeEach, expect, it, vi } from 'vitest';
import * as environment from '../../platform/environment.ts';
import { Router } from '../../routing/Router.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { getMiddleware } from '../../store/getMiddleware.ts';
import { createStoreHistory, history } from '../../store/history.ts';
import { EmailVerificationFailureModal } from '../../user/account/emailVerification/EmailVerificationFailureModal.tsx';
import { http } from '../../utils/services/http/http.ts';
import { getSocialOauthError } from '../social/socialOauthError.ts';
import { ChangePasswordRoot } from './changePassword/ChangePasswordRoot.tsx';
import { ForgottenPasswordModal } from './forgottenPassword/ForgottenPasswordModal.tsx';
import { Login } from './login/Login.tsx';

vi.mock('../../utils/services/http/http.ts');

vi.mock('../../platform/environment.ts', { spy: true });

const ROUTES = [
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

const answer = (data = {}) => vi.mocked(http, { partial: true }).mockResolvedValueOnce({ data });
const refuse = (status: number, error = {}) =>
  vi.mocked(http).mockRejectedValueOnce({ response: { status, data: { error } } });

beforeEach(() => void vi.mocked(http).mockReset());

it('lets a failed request for a link be made again, with the address still there', async () => {
  refuse(503);
  visit('/forgotten-password');
  await userEvent.type(screen.getByLabelText('Email address'), 'Mira@example.com{Enter}');
  await screen.findByText('503');

  answer();
  await userEvent.click(screen.getByText('Send another link'));
  await userEvent.click(screen.getByRole('button', { name: 'Send reset link' }));
  await screen.findByText('Mira@example.com');
  expect(http).toHaveBeenLastCalledWith(expect.objectContaining({ data: { email: 'mira@example.com' } }));
});

it('gives a new code a fresh start, and follows the service from the form to its expiry', async () => {
  refuse(400);
  visit('/change-password?code=../../users/me');
  await screen.findByText('The code provided is invalid');
  expect(http).toHaveBeenLastCalledWith({ url: 'auth/password/code/..%2F..%2Fusers%2Fme' });

  answer({ email: 'mira@example.com' });
  act(() => history.push('/change-password?code=fresh'));
  refuse(400, { code: 'INVALID', details: { password: { type: 'ERROR', message: 'Too common' } } });
  await userEvent.type(await screen.findByLabelText('Password'), 'secret{Enter}');
  await screen.findByText('Too common');

  refuse(410);
  await userEvent.type(screen.getByLabelText('Password'), '!{Enter}');
  await screen.findByText('This code has expired.');
});

it('says in the desktop window that another service is not set up, after a refused login too', async () => {
  refuse(401, { message: 'Wrong password' });
  visit('/login');
  await userEvent.clear(await screen.findByLabelText('Email address'));
  await userEvent.type(screen.getByLabelText('Email address'), 'mira@example.com');
  await userEvent.type(screen.getByLabelText('Password'), 'secret{Enter}');
  await screen.findByText('Wrong password');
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

it.each([
  ['/change-password', 'A code must be provided'],
  ['/verification-failure?errorCode=3&email=100%25@example.com', "The user '100%@example.com' no longer exists"],
  ['/verification-failure?errorCode=2x', 'The verification code was not valid.'],
  ['/verification-failure', 'An unknown error occurred.'],
])('%s says: %s', (url, text) => {
  visit(url);
  expect(document.body.textContent).toContain(text);
});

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
  expect(getSocialOauthError(query)?.message).toEqual(message);
});
