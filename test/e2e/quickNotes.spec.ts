import { devices, expect } from '@playwright/test';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { drag, reachTool } from './dragging.ts';
import { typeKeys } from './pageSteps.ts';
import { getNote, storeToken, test, visitBoard } from './scene.ts';

test('a note is put among the quick notes, shows in a second window, and is carried out again', async ({
  page,
  context,
  scene,
}) => {
  const second = await context.newPage();
  for (const each of [second, page]) {
    await visitBoard(each, scene);
  }
  const button = page.getByRole('button', { name: 'Quick notes' });
  const list = page.getByRole('region', { name: 'From your phone' });

  await button.click();
  const link = list.getByRole('link', { name: 'How to install it' });
  await expect(link).toHaveAttribute('href', /\/install$/);
  await page.setViewportSize({ width: 1093, height: 516 });
  await expect(link).toBeInViewport();
  await page.setViewportSize({ width: 1440, height: 900 });
  await button.click();

  await drag(page, getNote(page, 'One tree'), button);
  await expect(second.getByRole('button', { name: 'Quick notes' })).toHaveText('1');
  await second.close();

  await button.click();
  await drag(page, list.locator('.Card', { hasText: 'One tree' }), { x: 400, y: 400 });
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(list).toBeHidden();
});

test('a note that is dragged from the toolbar into the open quick notes is written at once', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Quick notes' }).click();
  const list = page.getByRole('region', { name: 'From your phone' });
  await drag(page, await reachTool(page, 'card'), list);
  await expect(list.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type('Two birds');
  await expect(list.locator('.Card')).toHaveText('Two birds');
});

test('a picture that is closed again leads back to the quick notes', async ({ page, scene }) => {
  const { seed, stores, owner } = scene;
  const rootId = stores.users.get(owner.userId)?.quickNotesRootId ?? '';
  const image = { original: '/apple-touch-icon.png', width: 180, height: 180 };
  seed.add('IMAGE', rootId, { location: inList(rootId), content: { image } });
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Quick notes' }).click();
  const picture = page.getByRole('region', { name: 'From your phone' }).locator('.Image');
  await picture.dblclick();
  await page.locator('.ImageModal').getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('.ImageModal')).toBeHidden();
  await expect(picture).toBeVisible();
});

test('Escape leads from the date of a quick to-do back to its text', async ({ page, scene }) => {
  const { seed, stores, owner } = scene;
  const rootId = stores.users.get(owner.userId)?.quickNotesRootId ?? '';
  const listId = seed.add('TASK_LIST', rootId, { location: inList(rootId) });
  seed.add('TASK', listId, { location: inList(listId) });
  await visitBoard(page, scene);

  await page.getByRole('button', { name: 'Quick notes' }).click();
  await page.locator('.TaskList').click();
  await page.locator('.Task').click();
  await typeKeys(page, 'Gate{Control+Shift+2}');
  await expect(page.getByRole('dialog', { name: 'Due date' })).toBeVisible();
  await typeKeys(page, '{Escape} key');
  await expect(page.locator('.Task')).toHaveText('Gate key');
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  test('what is being written among the quick notes is still there after the page has gone', async ({
    context,
    scene,
  }) => {
    const open = async () => {
      const page = await context.newPage();
      await storeToken(page, scene.owner.token);
      await page.goto(`${scene.origin}/mobile/quick-notes`);
      return page;
    };
    const page = await open();
    await page.getByRole('button', { name: 'Add' }).tap();
    await page.getByRole('button', { name: 'Note', exact: true }).tap();
    await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
    await page.keyboard.type('Buy elms');
    await page.close();

    await expect((await open()).locator('.Card')).toHaveText('Buy elms');
  });
});
