import { expect } from '@playwright/test';
import { addNote, getNote, storeToken, test } from './scene.ts';

test.use({ hasOwnService: true });

test('staff remove and restore a note while its owner watches, then lock the account', async ({
  page,
  browser,
  scene,
}) => {
  const noteId = addNote(scene, 'A bench', 40, 4);
  const ownersPage = await browser.newPage();
  await storeToken(ownersPage, scene.owner.token);
  await ownersPage.goto(`${scene.origin}/${scene.boardId}`);
  await expect(getNote(ownersPage, 'A bench')).toBeVisible();

  const staff = await scene.signUp({ givenName: 'Sam' });
  scene.stores.users.update(staff.userId, { role: 'STAFF' });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  page.on('dialog', (dialog) => dialog.accept());
  await storeToken(page, staff.token);
  await page.goto('/admin');
  await page.getByLabel('Search users').fill(scene.owner.email);
  await page.getByRole('link', { name: scene.owner.email }).click();

  await page.getByRole('tab', { name: 'Removal' }).click();
  await page.getByLabel('Element ids').fill(noteId);
  await press('Delete');
  await expect(getNote(ownersPage, 'A bench')).toBeHidden();

  await page.getByRole('link', { name: noteId }).click();
  await page.getByLabel('Reason for access:').fill('50% refund & more');
  await press('Submit');
  await press('Restore it alone, in place');
  await expect(getNote(ownersPage, 'A bench')).toBeVisible();

  await page.getByLabel('Board id to move to').fill(scene.owner.homeId);
  await press('Move');
  await expect(getNote(ownersPage, 'A bench')).toBeHidden();

  await page.goto(`/admin/users/${scene.owner.userId}`);
  await press('Lock account');
  await expect(page.getByText('account locked')).toBeVisible();
  await expect(ownersPage.getByRole('heading', { name: 'Log in to Quorvine' })).toBeVisible();
  await press('Hand over boards');
  await expect(page.getByText('handed over')).toBeVisible();
  await ownersPage.close();

  await page.getByRole('tab', { name: 'Activity' }).click();
  await page.getByRole('button', { name: 'Details' }).first().hover();
  await expect(page.getByText(staff.userId)).toBeInViewport({ ratio: 1 });
});

test('staff find orphaned notes after giving a reason, and bring them home', async ({ page, scene }) => {
  const { userId, homeId } = scene.owner;
  const noteId = scene.seed.add('CARD', 'lost', {
    content: { textContent: 'A lost bench' },
    meta: { creator: userId },
  });
  const staff = await scene.signUp({ givenName: 'Sam' });
  scene.stores.users.update(staff.userId, { role: 'STAFF' });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await storeToken(page, staff.token);
  await page.goto(`/admin/users/${userId}`);

  await page.getByRole('tab', { name: 'Content' }).click();
  await page.getByLabel('Reason for access:').fill('50% refund & more');
  await press('Submit');
  await press('Fetch orphaned content');
  await press('Restore to root board');
  await expect(page.getByText('Restored')).toBeVisible();

  await page.getByLabel('Search for').fill('lost');
  await page.getByRole('combobox', { name: /^In/ }).selectOption('Texts');
  await press('Search');
  const found = page.getByRole('row', { name: 'Edit access' });
  await found.locator('.icon').hover();
  await expect(page.getByRole('tooltip')).toContainText('Ada Tester');
  await found.getByRole('link', { name: noteId }).click();
  await expect(page.getByRole('link', { name: homeId }).first()).toBeVisible();

  await page.getByRole('link', { name: 'Access log' }).click();
  await expect(page.getByRole('cell', { name: '50% refund & more' })).toHaveCount(3);
});
