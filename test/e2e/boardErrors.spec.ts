import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { enter } from './accounts.ts';
import { readSnapshot, waitUntilCached } from './localCache.ts';
import { test } from './scene.ts';

test.use({ serviceWorkers: 'allow' });

test('somebody who has lost both of the last two boards is led home', async ({ page, scene }) => {
  const { owner, boardId: outerId, seed } = scene;
  const innerId = seed.add('BOARD', outerId, { content: { title: 'Tool shed' } });
  const stranger = await scene.signUp();
  await enter(page, scene.origin, owner);
  await waitUntilCached(page);
  let lastVisit = 0;
  for (const [id, title] of [
    [outerId, /Courtyard garden/],
    [innerId, /Tool shed/],
  ] as const) {
    lastVisit = Date.now();
    await page.evaluate((path) => {
      history.pushState(null, '', path);
      dispatchEvent(new PopStateEvent('popstate'));
    }, `/${id}`);
    await expect(page).toHaveTitle(title);
  }
  await expect.poll(async () => (await readSnapshot(page))?.timestamp).toBeGreaterThan(lastVisit);

  seed.change(outerId, { location: onCanvas(stranger.homeId), acl: {} });
  seed.change(innerId, { acl: {} });
  await page.reload();

  await expect(page.getByRole('alertdialog')).toBeVisible();
  await expect(page.locator('.workspace-root-board')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(new RegExp(`/${owner.homeId}`));
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});
