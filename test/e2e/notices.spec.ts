import { devices, expect } from '@playwright/test';
import { getBox } from './pageSteps.ts';
import { getNote, test, visitBoard } from './scene.ts';

test('a notice that comes in the middle of a sentence takes none of it, and outlasts the Escape at its end', async ({
  page,
  scene,
}) => {
  const { db } = scene.stores;
  await visitBoard(page, scene);
  const notice = page.getByRole('alertdialog', { name: 'No room to save' });
  const sentence = 'Oak, elm and ash. '.repeat(6).trim();

  db.get('PRAGMA query_only = 1');
  await page.mouse.dblclick(700, 500);
  await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
  const writing = page.keyboard.type(sentence, { delay: 100 });
  await expect(page.locator('[role=alertdialog]')).toBeAttached();
  await expect(notice).toBeHidden();
  await writing;
  await expect(notice).toBeVisible();
  await page.keyboard.type('..');
  await expect(notice).toBeHidden();
  for (let press = 0; press < 2; press++) await page.keyboard.press('Escape');
  await expect(notice).toBeVisible();
  await expect(getNote(page, `${sentence}..`)).toBeVisible();
  db.get('PRAGMA query_only = 0');
  await expect(notice).toHaveCount(0);
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  test('the progress of an upload does not lie on the line that is being written', async ({ page, scene }) => {
    await visitBoard(page, scene);
    await page.route('**/storage/**', () => {});
    const chooser = page.waitForEvent('filechooser');
    await page.locator('#mobile-new-element-button').tap();
    await page.getByRole('button', { name: 'Image', exact: true }).tap();
    await (await chooser).setFiles('docs/board.png');
    const progress = page.getByText('Uploading 1 file');
    await page.getByRole('button', { name: 'Close' }).tap();
    await expect(progress).toBeVisible();

    for (let tap = 0; tap < 2; tap++) await getNote(page, 'One tree').tap();
    await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
    const below = await getBox(progress);
    await page.keyboard.type(' and another'.repeat(100));
    await expect.poll(async () => (await getBox(progress)).y).toBeLessThan(below.y / 2);
    await expect(progress).toBeInViewport({ ratio: 1 });
    await page.getByRole('button', { name: 'Done' }).tap();
    await expect.poll(async () => (await getBox(progress)).y).toBeGreaterThan(below.y / 2);
  });
});
