import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag } from './dragging.ts';
import { storeToken, test, visitBoard } from './scene.ts';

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
