// Steps among boards. Each needs no more than a page, so a tab and the desktop window can take the same ones.
import { expect, type Page } from '@playwright/test';
import { drag, reachTool, type ScreenPoint } from './dragging.ts';

export const getTile = (page: Page, title: string) =>
  page.locator('#canvas-viewport .Board').filter({ has: page.getByText(title, { exact: true }) });

/** The part of a tile that is neither its title nor empty room. */
export const getTileIcon = (page: Page, title: string) => getTile(page, title).locator('.BoardIconView');

export const getTrail = (page: Page) => page.getByRole('navigation', { name: 'Boards' });

export const expectTrail = (page: Page, titles: string[]) =>
  expect(getTrail(page).locator('.BreadcrumbEntry')).toHaveText(titles);

export const expectCount = (page: Page, title: string, count: string) =>
  expect(getTile(page, title).locator('.ElementContentsTag .show')).toHaveText(count);

const expectCurrentBoard = (page: Page, title: string) =>
  expect(getTrail(page).locator('[aria-current="page"]')).toHaveText(title);

export async function createBoard(page: Page, title: string, point: ScreenPoint) {
  await drag(page, await reachTool(page, 'board'), point);
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type(title);
  await page.keyboard.press('Enter');
  await expect(getTileIcon(page, title).locator('.SVGIcon, .StringIcon')).toBeVisible();
}

export async function openBoard(page: Page, title: string) {
  const id = await getTile(page, title).evaluate((tile) => tile.id.replace(/^el-/, ''));
  await getTileIcon(page, title).dblclick();
  await expectCurrentBoard(page, title);
  await expect(page).toHaveURL(new RegExp(`/${id}/`));
}

export async function followBreadcrumb(page: Page, title: string) {
  await getTrail(page).getByRole('link', { name: title }).click();
  await expectCurrentBoard(page, title);
}
