import { THEME_LOCAL_STORAGE_KEY, THEMES } from '#client/theme/themeConstants.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { waitForBoard } from './accounts.ts';
import { expect, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('the served page starts without an error', async ({ page }) => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.goto('/');
  await expect(page.locator('.App')).toBeAttached();
  expect(errors).toEqual([]);
});

test('who blocks the storage of their browser is asked to enable it', async ({ page }) => {
  await page.addInitScript(() => {
    // All that Firefox refuses then.
    const refuse = () => {
      throw new DOMException('The operation is insecure.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get: refuse });
    Object.assign(window, { BroadcastChannel: refuse });
  });
  await page.goto('/');
  await expect(page.getByRole('alertdialog')).toContainText('enable storage');
});

test('the page is dark for who chose so, even before its scripts and styles have come', async ({ page }) => {
  await page.addInitScript(([key, mode]) => localStorage.setItem(key, mode), [THEME_LOCAL_STORAGE_KEY, THEMES.DARK]);
  await page.route('**/*.js', (route) => route.abort());
  await page.route('**/*.css', () => {});
  await page.goto('/', { waitUntil: 'commit' });
  await expect(page.locator('body')).toHaveClass(THEMES.DARK);
});

test('a board and its reader are asked for before the scripts have come, and only once', async ({ page, service }) => {
  const urls: string[] = [];
  page.on('request', (request) => urls.push(request.url()));
  const boardRequest = page.waitForRequest(/api\/elements\/boards/);
  await page.route('**/*.js', async (route) => {
    await boardRequest;
    await route.continue();
  });
  const { token, homeId } = await signUp(service.origin);
  await page.addInitScript((value) => localStorage.setItem('token', value), token);
  await page.goto(`${service.origin}/${homeId}`);

  await waitForBoard(page);
  expect(
    urls.filter((url) => /users\/me$|elements\/boards(?!.*(afterTimestamp|loadAncestors=false))/.test(url)),
  ).toHaveLength(2);
});
