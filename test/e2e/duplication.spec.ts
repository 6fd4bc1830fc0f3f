import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getTile } from './boardJourney.ts';
import { drag } from './dragging.ts';
import { getNote, storeToken, test, visitBoard } from './scene.ts';

test('says so when the contents of a board that was dragged with Alt cannot be copied', async ({ page, scene }) => {
  const shedId = scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 50, 20) });
  const foreignId = (await scene.signUp()).homeId;
  await storeToken(page, scene.owner.token);
  // The order reaches the service as one for a board that the user may not read.
  await page.routeWebSocket(/./, (socket) => {
    const service = socket.connectToServer();
    const naming = (id: string) => `"originalElementId":"${id}"`;
    socket.onMessage((message) => service.send(String(message).replace(naming(shedId), naming(foreignId))));
  });
  await page.goto(`/${scene.boardId}`);

  await drag(page, page.locator(`.Element[data-element-id="${shedId}"]`), { x: 900, y: 500 }, { modifiers: ['Alt'] });

  await expect(page.getByRole('alertdialog')).toContainText('The copy could not be completed');
});

test('copies that go beside a wide group come into view', async ({ page, scene }) => {
  scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 110, 20), content: { title: 'Shed' } });
  await visitBoard(page, scene);
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('ControlOrMeta+d');
  await expect(page.locator('.Board')).toHaveCount(2);
  await expect(page.locator('.Board.selected')).toBeInViewport();
});

test('a note that is cut in one tab moves to the board of another', async ({ page, context, scene }) => {
  const { owner, boardId, stores } = scene;
  await visitBoard(page, scene);
  const other = await context.newPage();
  await storeToken(other, owner.token);
  await other.goto(`/${owner.homeId}`);
  await expect(getTile(other, 'Courtyard garden')).toBeVisible();
  const noteId = stores.elements.getChildren(boardId)[0]._id;

  await page.bringToFront();
  await getNote(page, 'One tree').click();
  await page.keyboard.press('ControlOrMeta+x');
  await expect(getNote(page, 'One tree')).toHaveCount(0);
  await other.bringToFront();
  await other.keyboard.press('ControlOrMeta+v');
  await expect(getNote(other, 'One tree')).toBeVisible();
  await expect.poll(() => stores.elements.get(noteId)?.location?.parentId).toBe(owner.homeId);

  await page.bringToFront();
  await page.getByRole('link', { name: 'Home' }).click();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getNote(page, 'One tree')).toHaveCount(2);
});
