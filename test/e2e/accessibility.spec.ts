import { devices, expect, type Page } from '@playwright/test';
import axe, { type AxeResults } from 'axe-core';
import { THEME_LOCAL_STORAGE_KEY, THEMES } from '#client/theme/themeConstants.ts';
import { addShowcaseBoard } from '../../scripts/lib/showcaseBoard.ts';
import { storeToken, test } from './scene.ts';

test.use({ hasOwnService: true });

const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

const leave = async (page: Page) => {
  for (let layer = 0; layer < 3; layer++) await page.keyboard.press('Escape');
};

/** Initials are a picture of a person. The button around them is named for what it opens. */
const isAboutInitials = (rule: string, target: string) =>
  rule === 'label-content-name-mismatch' && target.includes('popup-trigger-user');

/** What stands seriously in the way of a screen reader or of weak eyes. */
async function listObstacles(page: Page, place: string) {
  // What still fades in has no contrast of its own yet.
  await page.waitForTimeout(500);
  await page.evaluate(axe.source);
  const { violations } = await page.evaluate(
    () =>
      (globalThis as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] }) as Promise<AxeResults>,
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ target }) => [id, String(target)] as const))
    .filter(([rule, target]) => !isAboutInitials(rule, target))
    .map(([rule, target]) => `${place}: ${rule} at ${target}`);
}

async function visitEach(page: Page, paths: string[]) {
  const obstacles: string[] = [];
  for (const path of paths) {
    await page.goto(path);
    await expect(page.getByRole('heading').first()).toBeVisible();
    obstacles.push(...(await listObstacles(page, path)));
  }
  return obstacles;
}

/** Opens one after the other, each by the buttons that lead to it. */
async function openEach(page: Page, ways: string[][]) {
  const obstacles: string[] = [];
  for (const way of ways) {
    for (const name of way) await press(page, name);
    obstacles.push(...(await listObstacles(page, way.join(' > '))));
    await leave(page);
  }
  return obstacles;
}

const ACCOUNT_PAGES = ['settings', 'notifications', 'appearance', 'preferences', 'toolbar', 'localization', 'privacy'];
const STAFF_PAGES = [
  ...['', 'experiments', 'ip-addresses', 'icons', 'content-reports', 'activity-digest', 'ai-moderation-reports'],
  ...['influencer-referrals', 'marketing-campaigns', 'app-version', 'access-log'],
];
const HEADER_BUTTONS = ['View', 'Export', 'Board menu', 'Share', 'Quick notes', 'Search', 'Notifications', 'Settings'];
const TOOLS = ['More', 'Image', 'Trash'];

for (const theme of [THEMES.LIGHT, THEMES.DARK]) {
  test.describe(`in the ${theme} nothing stands in the way`, () => {
    test.beforeEach(({ page }) =>
      page.addInitScript(([key, value]) => localStorage.setItem(key, value), [THEME_LOCAL_STORAGE_KEY, theme]),
    );

    test('at the door and in the settings', async ({ page, scene }) => {
      expect(await visitEach(page, ['/login', '/register', '/forgot-password'])).toEqual([]);
      await storeToken(page, scene.owner.token);
      expect(
        await visitEach(
          page,
          ACCOUNT_PAGES.map((name) => `/account/${name}`),
        ),
      ).toEqual([]);
    });

    test('on a full board', async ({ page, scene }) => {
      await storeToken(page, scene.owner.token);
      await page.goto(`/${addShowcaseBoard(scene, scene.owner.homeId)}`);
      await expect(page.getByText('#B5563C').last()).toBeVisible();
      const note = page.getByText('Keep the pear tree');

      expect(await listObstacles(page, 'the board')).toEqual([]);
      const ways = [...HEADER_BUTTONS, ...TOOLS].map((name) => [name]);
      expect(await openEach(page, [...ways, ['Help', 'Keyboard shortcuts']])).toEqual([]);

      await note.click({ button: 'right' });
      expect(await listObstacles(page, 'its menu')).toEqual([]);
      await leave(page);
      for (const name of ['Card color', 'Reaction']) {
        await note.click();
        expect(await openEach(page, [[name]])).toEqual([]);
      }
      for (const text of ['Keep the pear tree', 'Reclaimed brick']) {
        await page.getByText(text).dblclick();
        expect(await listObstacles(page, 'in writing')).toEqual([]);
        await leave(page);
      }
    });

    test('for staff', async ({ page, scene }) => {
      const staff = await scene.signUp({ givenName: 'Sam' });
      scene.stores.users.update(staff.userId, { role: 'ADMIN' });
      await storeToken(page, staff.token);
      expect(
        await visitEach(
          page,
          STAFF_PAGES.map((name) => `/admin/${name}`),
        ),
      ).toEqual([]);
    });
  });

  test.describe(`in the ${theme} on a phone`, () => {
    test.use(phone);

    test('nothing stands in the way in a sheet', async ({ page, scene }) => {
      await page.addInitScript(([key, value]) => localStorage.setItem(key, value), [THEME_LOCAL_STORAGE_KEY, theme]);
      await storeToken(page, scene.owner.token);
      await page.goto(`/${addShowcaseBoard(scene, scene.owner.homeId)}`);
      await expect(page.getByText('#B5563C').last()).toBeVisible();
      const obstacles = await openEach(page, [[], ['Unsorted'], ['Share'], ['Add']]);
      for (const name of ['Search', 'Notifications', 'Present', 'Trash']) {
        await page.reload();
        await page.locator('#mobile-more-button').click();
        obstacles.push(...(await openEach(page, [[name]])));
      }
      await page.reload();
      await page.getByText('Keep the pear tree').click();
      expect([...obstacles, ...(await listObstacles(page, 'a selected note'))]).toEqual([]);
    });
  });
}
