import { expect } from '@playwright/test';
import { getNote, storeToken, test, visitBoard } from './scene.ts';

test('a shared board stays with its other editor when the owner deletes the account', async ({
  page,
  browser,
  scene,
}) => {
  const { owner, boardId, seed } = scene;
  const friend = await scene.signUp();
  seed.grant(boardId, friend.userId, 15);
  seed.add('ALIAS', friend.homeId, { content: { linkTo: boardId } });
  const friendsPage = await visitBoard(await (await browser.newContext()).newPage(), scene, friend.token);

  await storeToken(page, owner.token);
  await page.goto('/account/settings/delete');
  await page.getByLabel('enter your password').fill(owner.password);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: 'Log in to Quorvine' })).toBeVisible();

  await expect(getNote(friendsPage, 'One tree')).toBeVisible();
  await friendsPage.getByRole('link', { name: 'Home' }).click();
  await expect(friendsPage.locator('.CanvasElement', { hasText: 'Courtyard garden' })).toContainText('1 card');
});
