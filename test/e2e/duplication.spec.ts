import { expect } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag } from './dragging.ts';
import { followRoute } from './pageSteps.ts';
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

test('what is cut in one tab moves to the board of another, whole and as it is by now', async ({
  page,
  context,
  scene,
}) => {
  const { owner, boardId, seed, stores } = scene;
  const shedId = seed.add('BOARD', owner.homeId, { content: { title: 'Shed' } });
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 40, 4) });
  const textContent = convertSimpleStringToTiptapContent('Two ferns');
  seed.add('CARD', columnId, { location: inList(columnId, 0), content: { textContent } });
  const other = await context.newPage();
  await storeToken(other, owner.token);
  await other.goto(`/${shedId}`);
  // What a search has brought is not kept up to date.
  await other.keyboard.press('ControlOrMeta+f');
  await other.getByRole('textbox', { name: 'Search your boards' }).fill('tree');
  await expect(other.getByRole('search').getByRole('link', { name: 'One tree' })).toBeVisible();
  await other.keyboard.press('Escape');
  await other.keyboard.press('Escape');

  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  await page.keyboard.press('Enter');
  await page.keyboard.type(' and its shade');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('ControlOrMeta+x');
  await expect(getNote(page, 'One tree')).toHaveCount(0);
  await other.bringToFront();
  await other.keyboard.press('ControlOrMeta+v');
  await expect(getNote(other, 'One tree and its shade')).toBeVisible();
  await expect(getNote(other, 'Two ferns')).toBeVisible();
  await expect.poll(() => stores.elements.get(columnId)?.location?.parentId).toBe(shedId);

  await page.bringToFront();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.getByText('It was pasted in another tab')).toBeVisible();
  await followRoute(page, `/${shedId}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getNote(page, 'One tree')).toHaveCount(2);
});
