import { expect } from '@playwright/test';
import { DUPLICATE_ELEMENTS_ROUTE } from '#common/api/elementsApi.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag } from './dragging.ts';
import { storeToken, test } from './scene.ts';

test('says so when the contents of a board that was dragged with Alt cannot be copied', async ({ page, scene }) => {
  const shedId = scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 50, 20) });
  await storeToken(page, scene.owner.token);
  await page.route(`**/api/${DUPLICATE_ELEMENTS_ROUTE}`, (route) => route.fulfill({ status: 500 }));
  await page.goto(`/${scene.boardId}`);

  await drag(page, page.locator(`.Element[data-element-id="${shedId}"]`), { x: 900, y: 500 }, { modifiers: ['Alt'] });
  await expect(page.getByRole('alertdialog')).toContainText('The copy could not be completed');
});
