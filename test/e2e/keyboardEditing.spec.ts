import type { Page } from '@playwright/test';
import { enter, enterNewAccount } from './accounts.ts';
import { drag, reachTool } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getNote, getNotes } from './noteJourney.ts';

const getLeft = async (page: Page, text: string) => (await getNote(page, text).boundingBox())?.x;

async function typeAndLeave(page: Page, text: string) {
  await expect(page.locator('.Card :focus')).toBeAttached();
  await page.keyboard.type(text);
  await page.keyboard.press('Escape');
}

async function addNote(page: Page, text: string, y: number) {
  await drag(page, await reachTool(page, 'card'), { x: 500, y });
  await typeAndLeave(page, text);
}

test('a group is moved and deleted, and each gesture is undone and redone for everybody', async ({
  page,
  browser,
  service,
}) => {
  const account = await enterNewAccount(page, service.origin);
  const other = await browser.newPage();
  await enter(other, service.origin, account);
  await addNote(page, 'Milk', 200);
  await addNote(page, 'Eggs', 400);
  const start = await getLeft(page, 'Milk');

  await getNote(page, 'Milk').click({ modifiers: ['ControlOrMeta'] });
  await drag(page, getNote(page, 'Milk'), { x: 900, y: 250 });
  await expect.poll(() => getLeft(page, 'Eggs')).not.toBe(start);
  await page.keyboard.press('Delete');
  await expect(getNotes(other)).toHaveCount(0);

  await page.keyboard.press('ControlOrMeta+z');
  await expect(getNotes(other)).toHaveCount(2);
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => Promise.all([getLeft(other, 'Milk'), getLeft(other, 'Eggs')])).toEqual([start, start]);

  for (let step = 0; step < 4; step++) await page.keyboard.press('ControlOrMeta+z');
  await expect(getNotes(other)).toHaveCount(0);
  for (let step = 0; step < 5; step++) await page.keyboard.press('ControlOrMeta+Shift+z');
  await expect(getNotes(other)).toHaveCount(2);
  await expect.poll(() => getLeft(other, 'Eggs')).not.toBe(start);

  await page.reload();
  await expect(getNote(page, 'Milk')).toBeVisible();
  expect(await getLeft(page, 'Eggs')).toBe(await getLeft(other, 'Eggs'));
  await other.close();
});

test('notes are written, added and copied by the keyboard alone', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await addNote(page, 'Milk', 200);

  await page.keyboard.type('shake, two');
  await expect(getNotes(page)).toHaveText('Milkshake, two');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Enter');
  await typeAndLeave(page, '!');
  await expect(getNotes(page)).toHaveText('Milkshake, two!');

  await page.keyboard.press('ControlOrMeta+Enter');
  await typeAndLeave(page, 'Eggs');
  await page.keyboard.press('ControlOrMeta+d');
  await expect(getNote(page, 'Eggs')).toHaveCount(2);

  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('Backspace');
  await expect(getNotes(page)).toHaveCount(0);
});
