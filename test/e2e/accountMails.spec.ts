import type { Browser, Page, WebSocketRoute } from '@playwright/test';
import {
  buildRegistration,
  callApi,
  getMailedLink,
  getOutboxKey,
  signUp,
  signUpVerified,
} from '#server/testing/apiClient.ts';
import { enter, skipOnboarding, submitLogin, submitRegistration, waitForBoard } from './accounts.ts';
import { drag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { writeNote } from './noteJourney.ts';

test.use({ hasOwnService: true });

const expectHeading = (page: Page, name: string) => expect(page.getByRole('heading', { name })).toBeVisible();
const expectLoginForm = (page: Page) => expectHeading(page, 'Log in to Quorvine');

async function signInOnNewDevice(browser: Browser, origin: string, account: { email: string; password: string }) {
  const page = await (await browser.newContext()).newPage();
  await page.goto(`${origin}/login`);
  await submitLogin(page, account);
  await waitForBoard(page);
  return page;
}

/** By the link in the window. The outbox asks each browser for its key once. */
async function openNewestMail(page: Page, linkName: string) {
  const opening = page.context().waitForEvent('page');
  await page.getByRole('link', { name: 'outbox' }).click();
  const tab = await opening;
  await expect(tab.getByText('outbox-key')).toBeVisible();
  await tab.getByLabel('Key').fill(getOutboxKey(new URL(page.url()).origin));
  await tab.getByRole('button', { name: 'Open' }).click();
  await expect(tab).toHaveURL(/\/outbox$/);
  await tab.reload();
  await tab.getByRole('link', { name: linkName }).first().click();
  return tab;
}

test('a sign-up is verified by the link in its mail, and the open dialog goes on', async ({ page }) => {
  await page.goto('/register');
  await submitRegistration(page, buildRegistration());
  await waitForBoard(page);
  await skipOnboarding(page);

  await page.goto('/verification-required');
  await page.getByRole('button', { name: 'Send it again' }).click();
  await expect(page.getByRole('alert')).toContainText('Please wait a while');

  const tab = await openNewestMail(page, 'Verify email');
  await expectHeading(tab, 'Verify your email');
  await tab.getByRole('button', { name: 'Verify email' }).click();
  await expectHeading(tab, 'Email verified!');
  await expectHeading(page, 'Email verified!');
  for (const view of [tab, page]) {
    await view.getByRole('button', { name: 'OK' }).click();
    await waitForBoard(view);
    await expect(view.getByRole('dialog')).toBeHidden();
  }
});

test('a forgotten password is changed by mail; the other device is signed out and loses no text', async ({
  page,
  browser,
  service,
}) => {
  const account = await signUp(service.origin);
  const other = await signInOnNewDevice(browser, service.origin, account);

  await page.goto('/login');
  await page.getByLabel('Email address').fill(account.email);
  await page.getByRole('link', { name: 'Forgot your password?' }).click();
  await page.getByRole('button', { name: 'Send reset link' }).click();
  await expectHeading(page, 'Reset link has been sent');

  const tab = await openNewestMail(page, 'Choose a new password');
  await expect(tab.getByLabel('Password', { exact: true })).toBeFocused();
  await tab.keyboard.type('new horse');

  await drag(other, other.locator('#element-tool-card'), { x: 500, y: 300 });
  await expect(other.locator('#canvas-viewport [contenteditable="true"]')).toBeFocused();
  await other.keyboard.type('Half a thought');
  await tab.keyboard.press('Enter');
  await expectHeading(tab, 'Password changed');

  await expect(other.getByText('You have been logged out.')).toBeVisible();
  await other.keyboard.type(' more');
  await expect(other.getByLabel('Email address')).toHaveValue('');
  await submitLogin(other, { ...account, password: 'new horse' });
  await expect(other.locator('.Card')).toHaveText('Half a thought');

  await tab.getByRole('link', { name: 'Login screen' }).click();
  await expect(tab.getByLabel('Email address')).toHaveValue(account.email);
});

test('signing out takes the tabs of this device along and leaves the other device', async ({ browser, service }) => {
  const account = await signUp(service.origin);
  const laptop = await signInOnNewDevice(browser, service.origin, account);
  const desk = await signInOnNewDevice(browser, service.origin, account);
  const secondTab = await laptop.context().newPage();
  await secondTab.goto(service.origin);
  await waitForBoard(secondTab);

  await laptop.getByRole('button', { name: 'Settings' }).click();
  await laptop.getByRole('button', { name: 'Log out' }).click();
  await expectLoginForm(laptop);
  await expectLoginForm(secondTab);

  await desk.reload();
  await waitForBoard(desk);
});

test('a session that ended while the line was down leads to the form, and the edits arrive after it', async ({
  page,
  service,
}) => {
  const account = await signUp(service.origin);
  // A line that the window knows to be down covers the board after ten seconds. So it first only loses what is sent.
  let state: 'losing' | 'down' | 'up' = 'losing';
  const lines: WebSocketRoute[] = [];
  await page.routeWebSocket(/socket\.io/, (line) => {
    if (state === 'down') return line.close();
    const server = line.connectToServer();
    line.onMessage((message) => {
      if (state === 'up' || !message.includes('ELEMENT_')) server.send(message);
    });
    lines.push(line);
  });
  await page.route(/socket\.io\/\?/, (route) => (state === 'up' ? route.continue() : route.abort()));
  await enter(page, service.origin, account);

  await writeNote(page, 'Written offline', { x: 500, y: 300 });
  state = 'down';
  await Promise.all(lines.map((line) => line.close()));
  await callApi(service.origin, 'auth/clear-session', account);
  state = 'up';

  await expect(page.getByRole('heading', { name: 'Log in to Quorvine' })).toBeVisible({ timeout: 20_000 });
  await submitLogin(page, account);
  await expect(page.locator('.Card')).toHaveText('Written offline');
});

test('an invitation leads to a form that knows the address', async ({ page, service }) => {
  const { token } = await signUpVerified(service.origin);
  const registration = buildRegistration();
  await callApi(service.origin, 'invite/send', { token, body: { emails: [registration.email] } });

  await page.goto((await getMailedLink(service.origin, registration.email)).href);
  await expect(page.getByLabel('Email address')).toHaveValue(registration.email);
  await submitRegistration(page, registration);
  await waitForBoard(page);
  await skipOnboarding(page);

  await page.goto('/verification-required');
  await expectHeading(page, 'Email verified!');
});

test('the ways in that are switched off say so, and keep the way back with its link', async ({ page, service }) => {
  const account = await signUp(service.origin);
  const wanted = `/${account.homeId}?p=someLink123`;
  await page.goto(`/register?from=${encodeURIComponent(wanted)}`);

  await page.getByRole('button', { name: 'Sign up with Apple' }).click();
  await expect(page.getByRole('alert')).toContainText('during Apple sign in');

  await page.getByRole('link', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Log in with Google' }).click();
  await expect(page.getByRole('alert')).toContainText('during Google sign in');
  expect(new URL(page.url()).searchParams.get('from')).toBe(wanted);
});
