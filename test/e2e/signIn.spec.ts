import { devices } from '@playwright/test';
import { buildRegistration, signUp } from '#server/testing/apiClient.ts';
import { enterNewAccount, submitLogin, submitRegistration, waitForBoard } from './accounts.ts';
import { expect, test } from './fixtures.ts';
import { dropNewNote } from './noteJourney.ts';

test.use({ hasOwnService: true });

test('a refused sign-up says why, and can be corrected', async ({ page, service }) => {
  const { email } = await signUp(service.origin);
  await page.goto('/register');
  await expect(page.getByPlaceholder('First name')).toBeFocused();
  await submitRegistration(page, buildRegistration({ email }));
  await expect(page.getByRole('alert')).toContainText(/already/i);

  await page.getByLabel('Email address').fill('another@example.com');
  await page.getByRole('button', { name: 'Register' }).click();
  await waitForBoard(page);
});

test('signing in leads back to the address that was asked for, query included', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await page.goto(`/${account.homeId}?hide_inbox=true`);
  await submitLogin(page, account);
  await waitForBoard(page);
  await expect(page).toHaveURL(new RegExp(`/${account.homeId}.*hide_inbox=true`));
});

test('a link that one account is refused leads the next to what it names', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await enterNewAccount(page, service.origin);
  await page.goto(`/${account.homeId}?filter_ids=1note`);
  await page.getByRole('button', { name: 'Log in as someone else' }).click();
  await submitLogin(page, account);
  await waitForBoard(page);
  await expect(page).toHaveURL(new RegExp(`/${account.homeId}.*filter_ids=1note`));
});

test('a prepared link cannot lead away from the application', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await page.goto('/login?from=//elsewhere.example/');
  await submitLogin(page, account);
  await expect(page).toHaveURL(new RegExp(`^${service.origin}/${account.homeId}`));
});

test('whoever is signed in is led past the forms and from unknown addresses', async ({ page, service }) => {
  const { homeId } = await enterNewAccount(page, service.origin);
  for (const path of ['/login', '/register', '/no/such/page']) {
    await page.goto(path);
    await expect(page).toHaveURL(new RegExp(`/${homeId}`));
  }
});

test('a token that the service does not take leads to the sign-in form', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('token', 'stale'));
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Log in to Quorvine' })).toBeVisible();
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  test('a guest meets the splash, and comes back to it from the form', async ({ page }) => {
    await page.goto('/');
    await page.getByRole('link', { name: 'Log in' }).click();
    await expect(page.getByLabel('Email address')).not.toBeFocused();
    await page.getByRole('button', { name: 'Close' }).click();
    await expect(page.getByRole('dialog')).toBeHidden();
    await expect(page.getByRole('heading', { name: 'Get organised.' })).toBeVisible();
  });
});

test('a sign-out while the service is away reaches the other tabs, whose last words and strokes wait for the next sign-in', async ({
  page,
  context,
  service,
}) => {
  const account = await enterNewAccount(page, service.origin);
  const otherTab = await context.newPage();
  await otherTab.goto(service.origin);
  await dropNewNote(otherTab, { x: 400, y: 300 });
  await otherTab.keyboard.type('Half a sent');
  const drawingTabs = [await context.newPage(), await context.newPage()];
  for (const [index, tab] of drawingTabs.entries()) {
    await tab.goto(service.origin);
    await waitForBoard(tab);
    await tab.keyboard.press('d');
    await tab.getByRole('img', { name: 'Drawing canvas' }).hover();
    await tab.mouse.down();
    await tab.mouse.move(900, 500 + 100 * index, { steps: 3 });
    await tab.mouse.up();
  }

  await service.stop();
  // Words are saved after a pause. Where that falls into the outage, the sign-out asks first.
  page.once('dialog', (question) => question.accept());
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  for (const tab of [otherTab, ...drawingTabs]) await expect(tab.locator('#canvas-viewport')).toBeHidden();

  await service.start();
  await submitLogin(otherTab, account);
  // The tabs that were left on the form go on by themselves.
  for (const tab of [otherTab, ...drawingTabs, page]) {
    await expect(tab.locator('.Card')).toHaveText('Half a sent');
    await expect(tab.locator('.Annotation')).toHaveCount(2);
  }
});
