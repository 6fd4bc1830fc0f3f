import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { enter } from './accounts.ts';
import { readSnapshot, waitUntilCached } from './localCache.ts';
import { test, visitBoard } from './scene.ts';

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

test('an element that cannot be drawn costs only its own place, and can be deleted', async ({ page, scene }) => {
  const { boardId, seed, stores } = scene;
  const brokenId = seed.add('CARD', boardId, {
    location: onCanvas(boardId, 60, 4),
    content: { textContent: { type: 'doc', content: [null] } } as never,
  });
  await visitBoard(page, scene);

  const tile = page.getByRole('alert').filter({ hasText: 'Something went wrong within this card' });
  await tile.getByRole('heading').click();
  await page.keyboard.press('Delete');
  await expect(tile).toHaveCount(0);
  await expect.poll(() => stores.elements.getRow(brokenId)?.state).not.toBe('PRESENT');
});
