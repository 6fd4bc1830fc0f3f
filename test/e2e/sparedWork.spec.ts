import type { Browser, Page } from '@playwright/test';
import { compact, maxBy } from 'es-toolkit';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { expect } from './fixtures.ts';
import { clickAway, getEditor } from './noteJourney.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { followRoute } from './pageSteps.ts';
import { getNote, join, type Scene, storeToken, test, visitBoard } from './scene.ts';

test('an undo leaves a copy into which somebody has written meanwhile, and says so', async ({
  browser,
  page,
  scene,
}) => {
  const ben = await scene.signUp({ givenName: 'Ben' });
  scene.seed.grant(scene.boardId, ben.userId, PERMISSION_VALUES.FULL_ACCESS);
  const bens = await visitBoard(await browser.newPage(), scene, ben.token);
  const line = await startFaultyProxy(Number(new URL(scene.origin).port));
  await visitBoard(page, { ...scene, origin: line.origin });
  await getNote(page, 'One tree').click();
  await page.keyboard.press('ControlOrMeta+d');
  await expect(getNote(bens, 'One tree')).toHaveCount(2);
  // What she has selected is hers until the others hear that she has gone.
  const held = bens.locator('#canvas-viewport [data-held]');
  await expect(held).toHaveCount(1);

  line.cut();
  await expect(held).toHaveCount(0);
  // The copy lies over the note, a little to the right.
  const boxes = await Promise.all((await getNote(bens, 'One tree').all()).map((note) => note.boundingBox()));
  const copy = maxBy(compact(boxes), ({ x }) => x) ?? { x: 0, y: 0 };
  await bens.mouse.dblclick(copy.x + 60, copy.y + 20);
  await expect(getEditor(bens)).toBeFocused();
  await bens.keyboard.press('ControlOrMeta+End');
  await bens.keyboard.type(', by Ben');
  await clickAway(bens);
  await expect(getNote(bens, 'by Ben')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(getNote(page, 'One tree')).toHaveCount(1);

  line.mend();
  await expect(page.getByText('It has been changed since')).toBeVisible(RECONNECTION);
  for (const each of [page, bens]) await expect(getNote(each, 'by Ben')).toBeVisible();
  await line.dispose();
});

/** The owner cuts a note on the home board and pastes it onto the shared one, where Ben is. */
async function bringHedge(browser: Browser, page: Page, scene: Scene) {
  const { owner, seed } = scene;
  const location = { parentId: owner.homeId, section: 'CANVAS', position: { x: 60, y: 40, score: 1 } } as const;
  seed.add('CARD', owner.homeId, { location, content: { textContent: 'A hedge' } });
  const bens = await join(browser, scene, 'Ben');
  await storeToken(page, owner.token);
  await page.goto(`${scene.origin}/${owner.homeId}`);
  await getNote(page, 'A hedge').click();
  await page.keyboard.press('ControlOrMeta+x');
  await page.locator('.board-tile', { hasText: 'Courtyard garden' }).locator('.drag-handle').dblclick();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getNote(page, 'A hedge')).toBeVisible();
  await clickAway(page);
  await expect(bens.locator('#canvas-viewport [data-held]')).toHaveCount(0);
  return bens;
}

async function writeOfYew(page: Page) {
  await getNote(page, 'A hedge').dblclick();
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.press('ControlOrMeta+End');
  await page.keyboard.type(' of yew');
}

test('an undo leaves a private note on the shared board where somebody has gone on with it', async ({
  browser,
  page,
  scene,
}) => {
  const bens = await bringHedge(browser, page, scene);
  await writeOfYew(bens);
  await clickAway(bens);
  await expect(getNote(page, 'A hedge of yew')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.getByText('It has been changed since')).toBeVisible();
  for (const each of [page, bens]) await expect(getNote(each, 'A hedge of yew')).toBeVisible();
});

test('an undo on another board takes no note from under the hands of somebody who writes in it', async ({
  browser,
  page,
  scene,
}) => {
  const bens = await bringHedge(browser, page, scene);
  await followRoute(page, `/${scene.owner.homeId}`);
  await expect(page.locator('.board-tile')).toBeVisible();
  await writeOfYew(bens);
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.getByText('Somebody is working on it')).toBeVisible();
  await bens.keyboard.type(' and box');
  await clickAway(bens);
  await expect(getNote(bens, 'A hedge of yew and box')).toBeVisible();
});

test('a column that has become a board stays one for whoever is on it', async ({ browser, page, scene }) => {
  const { boardId, seed } = scene;
  const location = { parentId: boardId, section: 'CANVAS', position: { x: 50, y: 4, score: 1 } } as const;
  const columnId = seed.add('COLUMN', boardId, { location, content: { title: 'Plants' } });
  const bens = await join(browser, scene, 'Ben');
  await visitBoard(page, scene);
  await page.getByText('Plants').click({ button: 'right' });
  await page.getByText('Convert to board').click();
  const tile = '.board-tile';
  await expect(page.locator(tile, { hasText: 'Plants' })).toBeVisible();

  await bens.locator(tile, { hasText: 'Plants' }).locator('.drag-handle').dblclick();
  await expect(bens).toHaveURL(new RegExp(columnId));
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.getByText('stays as it is')).toBeVisible();
  await expect(page.locator(tile, { hasText: 'Plants' })).toBeVisible();
  await expect(bens).toHaveURL(new RegExp(columnId));
});
