import { compact, maxBy } from 'es-toolkit';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { expect } from './fixtures.ts';
import { clickAway, getEditor } from './noteJourney.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { getNote, test, visitBoard } from './scene.ts';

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
