import { expect, type Page } from '@playwright/test';
import sharp from 'sharp';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { holdCode } from './pageSteps.ts';
import { type Scene, test, visitBoard } from './scene.ts';

async function openSettings(page: Page, scene: Scene) {
  await visitBoard(page, scene);
  await page.keyboard.press('ControlOrMeta+,');
  return page.getByRole('dialog', { name: 'Settings' });
}

test('a user changes picture, name and address, and deletes the account', async ({ page, scene }) => {
  const { userId, password } = scene.owner;
  const modal = await openSettings(page, scene);
  const press = (name: string) => modal.getByRole('button', { name }).click();
  async function enter(label: string, text: string) {
    await modal.getByLabel(label).fill(text);
    await page.keyboard.press('Enter');
  }

  const picture = sharp({ create: { width: 300, height: 200, channels: 3, background: 'teal' } });
  const buffer = await picture.png().toBuffer();
  const choose = (name: string, mimeType: string) =>
    modal.locator('input[type=file]').setInputFiles({ name, mimeType, buffer });
  await choose('me.txt', 'text/plain');
  await expect(page.getByRole('alertdialog')).toContainText("Can't upload this file");
  await page.keyboard.press('Escape');
  await expect(page.getByRole('alertdialog')).toBeHidden();
  const letStore = await holdCode(page, /image\/resize/);
  const letReturn = await holdCode(page, /small.webp/);
  await choose('me.png', 'image/png');
  const preview = modal.locator('.UserAvatar .AttachmentImage');
  await expect(preview).toBeVisible();
  letStore();
  await press('Remove');
  await expect(preview).toHaveCount(0);
  letReturn();
  await choose('me.png', 'image/png');
  await expect(page.locator('.AccountUtil .UserAvatar')).toContainClass('has-image');
  await expect(preview).toHaveCount(0);

  await press('Change name');
  await enter('First name', ' Mira ');
  await press('Change email');
  await enter('enter your password', 'a wrong one');
  await expect(modal.getByText('The password is incorrect.')).toBeVisible();
  await enter('enter your password', password);
  await enter('New email address', 'mira@example.com');
  await expect(modal.getByText('mira@example.com')).toBeVisible();
  await expect
    .poll(() => scene.stores.users.get(userId))
    .toMatchObject({ name: { displayName: 'Mira Tester' }, image: { small: expect.any(String) } });

  await modal.getByRole('link', { name: 'Delete your account...' }).click();
  await enter('enter your password', password);
  await expect(page).toHaveURL('/login');
  expect(scene.stores.users.getByEmail('mira@example.com')).toBeUndefined();
});

test('settings take effect at once, and follow the account', async ({ page, scene }) => {
  const { userId, email } = scene.owner;
  const modal = await openSettings(page, scene);
  const open = (name: string) => modal.getByRole('link', { name }).click();

  await open('Appearance');
  await modal.getByText('Serif headings').click();
  await page.keyboard.press('ControlOrMeta+Shift+d');
  await expect(page.locator('body')).toContainClass('dark-theme');
  await open('Preferences');
  await modal.getByText('Double-click to create a note').click();
  await open('Toolbar');
  await modal.getByRole('button', { name: 'Note' }).click();
  await page.keyboard.press('Escape');
  await expect(modal).toBeHidden();
  await expect(page.locator('#element-tool-board')).toBeVisible();
  await expect(page.locator('#element-tool-card')).toBeHidden();

  await page.mouse.dblclick(800, 500);
  await page.getByRole('button', { name: 'Help' }).click();
  await expect(page.getByText("What's new")).toBeVisible();
  await expect(page.locator('.CanvasElement .Card')).toHaveCount(1);
  await expect.poll(() => scene.stores.users.get(userId)?.settings?.primaryTools).toBeDefined();

  const link = scene.stores.unsubscribeLinks.getPath(email, COMMUNICATION_PREFERENCES.MENTIONS);
  await page.goto(link);
  await page.getByRole('button', { name: 'Unsubscribe' }).click();
  await expect(page.getByRole('heading', { name: 'Unsubscribe successful' })).toBeVisible();
  await page.getByRole('link', { name: 'Edit your notification preferences' }).click();
  await expect(modal.getByLabel('Email: Mentions you by name')).not.toBeChecked();
  await expect(modal.getByLabel('Email: Assigns a task to you')).toBeChecked();
  await expect(page.locator('body')).toContainClass('sans-serif-headings');
});
