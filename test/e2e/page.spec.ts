import { THEME_LOCAL_STORAGE_KEY, THEMES } from '#client/theme/themeConstants.ts';
import { expect, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('the served page starts without an error', async ({ page }) => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.goto('/');
  await expect(page.locator('.App')).toBeAttached();
  expect(errors).toEqual([]);
});

test('the page is dark for who chose so, even before its script has come', async ({ page }) => {
  await page.addInitScript(([key, mode]) => localStorage.setItem(key, mode), [THEME_LOCAL_STORAGE_KEY, THEMES.DARK]);
  await page.route('**/*.js', (route) => route.abort());
  await page.goto('/');
  await expect(page.locator('body')).toHaveClass(THEMES.DARK);
});
