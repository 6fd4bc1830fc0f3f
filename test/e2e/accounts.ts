import { expect, type Page } from '@playwright/test';
import { AUTH_STATE_STORAGE_KEY, type RegisterRequest } from '#common/api/authApi.ts';
import { signUp, type TestAccount } from '#server/testing/apiClient.ts';

type Credentials = { email: string; password: string };

export const waitForBoard = (page: Page) => expect(page.locator('#canvas-viewport')).toBeVisible();

const SIGN_IN_STATE = { key: AUTH_STATE_STORAGE_KEY, value: 'begun-here' };

/** Where an outside sign-in service sends the window back to. */
const getWayBack = (token: string) => `/login-success#token=${token}&state=${SIGN_IN_STATE.value}`;

/** Opens the home board with the account's token, past the forms. */
export async function enter(page: Page, origin: string, { token }: Pick<TestAccount, 'token'>) {
  await page.addInitScript(({ key, value }) => {
    if (location.hash.endsWith(`state=${value}`)) sessionStorage.setItem(key, value);
  }, SIGN_IN_STATE);
  await page.goto(origin + getWayBack(token));
  await waitForBoard(page);
}

/** Opens the home board in the desktop window, with the account's token. */
export async function enterOnDesktop(
  { page, goTo }: { page: Page; goTo(path: string): Promise<unknown> },
  { token }: Pick<TestAccount, 'token'>,
) {
  await page.evaluate(({ key, value }) => sessionStorage.setItem(key, value), SIGN_IN_STATE);
  await goTo(getWayBack(token));
  await waitForBoard(page);
}

/** A new account, made through the API, on its home board. */
export async function enterNewAccount(page: Page, origin: string) {
  const account = await signUp(origin);
  await enter(page, origin, account);
  return account;
}

/** Fills in and sends the sign-up form that the page shows. */
export async function submitRegistration(page: Page, { givenName, familyName, email, password }: RegisterRequest) {
  await page.getByPlaceholder('First name').fill(givenName);
  await page.getByPlaceholder('Last name').fill(familyName);
  await page.getByLabel('Email address').fill(email);
  await page.getByLabel('Choose a password').fill(password);
  await page.getByText('I agree to the Quorvine').click({ position: { x: 5, y: 5 } });
  await page.getByRole('button', { name: 'Register' }).click();
}

/** Turns down the questions and the tour that follow a sign-up by the form. */
export async function skipOnboarding(page: Page) {
  await page.getByRole('dialog', { name: 'Welcome' }).getByRole('button', { name: 'Skip' }).click();
  await page.getByRole('button', { name: 'Skip tour' }).click();
}

/** Fills in and sends the sign-in form that the page shows. */
export async function submitLogin(page: Page, { email, password }: Credentials) {
  await page.getByLabel('Email address').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
}
