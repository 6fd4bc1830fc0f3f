import { expect, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow' });

test('the served page starts without an error', async ({ page }) => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.goto('/');
  await expect(page.locator('.App')).toBeAttached();
  expect(errors).toEqual([]);
});
