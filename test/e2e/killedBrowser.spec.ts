import { readlink } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, type Page } from '@playwright/test';
import { locateBrowser } from '#chromium/locate.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getButton, hide } from './pageSteps.ts';
import { getNote, test, visitBoard } from './scene.ts';

/** A phone reaches the service by plain HTTP. That page is no secure context, unlike one of this machine itself. */
const HOST = 'quorvine.test';

/** The database by which other tabs knew a page that was open in 1970. */
const OLD_PAGE = 'quorvine-page-0';

async function draw(page: Page, x: number) {
  await page.locator('#toolbar .MoreTool').click();
  await getButton(page, 'Draw').click();
  await expect(page.getByRole('img', { name: 'Drawing canvas' })).toBeVisible();
  await page.mouse.move(x, 600);
  await page.mouse.down();
  await page.mouse.move(x + 60, 660, { steps: 5 });
  await page.mouse.up();
}

test('a browser that is killed in the background takes nothing with it, from any tab', async ({
  playwright,
  launchOptions,
  viewport,
  scene,
}, testInfo) => {
  const { seed, boardId } = scene;
  seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 60, 4) });
  const profile = testInfo.outputPath('profile');
  const origin = scene.origin.replace('127.0.0.1', HOST);
  // Its lock names its process, which that of the smaller browser does not.
  const executablePath = locateBrowser(process.env);
  const args = [...(launchOptions.args ?? []), `--host-resolver-rules=MAP ${HOST} 127.0.0.1`];
  const launch = () => playwright.chromium.launchPersistentContext(profile, { executablePath, viewport, args });

  const context = await launch();
  const openTab = async () => visitBoard(await context.newPage(), { ...scene, origin });
  // One after the other: together they would take a slow machine longer than the first drawing may.
  const first = await openTab();
  const second = await openTab();
  const thread = await openTab();
  const title = await openTab();
  const note = await openTab();
  expect(await first.evaluate(() => [isSecureContext, 'locks' in navigator])).toEqual([false, false]);
  await first.evaluate((name) => void indexedDB.open(name), OLD_PAGE);
  await draw(first, 500);
  await draw(second, 700);
  await thread.locator('.CommentComposer').click();
  await expect(thread.locator('.CommentComposer [contenteditable=true]')).toBeFocused();
  await thread.keyboard.type('Which kind?');
  await title.locator('.CurrentBoardHeaderTitle .text').click();
  await title.keyboard.type('Orchard');
  await getNote(note, 'One tree').click();
  await note.keyboard.press('Enter');
  await expect(note.locator('.Card [contenteditable=true]')).toBeFocused();
  await note.keyboard.type(' and a bush');
  for (const page of [first, second, thread, title, note]) await hide(page);
  // What is open in a tab is left to it.
  const other = await openTab();
  await other.waitForTimeout(500);
  await expect(other.locator('.CommentComposer')).not.toContainText('Which kind?');
  // The lock names the browser's process.
  const [pid] = (await readlink(join(profile, 'SingletonLock'))).split('-').slice(-1);
  process.kill(Number(pid), 'SIGKILL');

  const again = await launch();
  const page = await visitBoard(await again.newPage(), { ...scene, origin });
  await expect(page.locator('.CurrentBoardHeaderTitle .text')).toHaveText('Orchard');
  await expect(getNote(page, 'One tree and a bush')).toBeVisible();
  await expect(page.locator('.CommentComposer')).toContainText('Which kind?');
  await expect(page.locator('#canvas-viewport .DrawingSvg:not(.grip) path')).toHaveCount(2);
  await expect
    .poll(
      () => page.evaluate(() => indexedDB.databases()),
      'what a page has left that was killed long ago is cleared up',
    )
    .not.toContainEqual(expect.objectContaining({ name: OLD_PAGE }));
  await again.close();
});
