import { expect, type Page } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drop, moveDrag, startDrag } from './dragging.ts';
import { getBox, waitForZoom } from './pageSteps.ts';
import { addNote, getNote, storeToken, test } from './scene.ts';

const getViewport = (page: Page) =>
  page.locator('#canvas-viewport').evaluate((node) => {
    const { left, top } = node.getBoundingClientRect();
    return {
      left,
      top,
      right: left + node.clientWidth,
      bottom: top + node.clientHeight,
      scrollWidth: node.scrollWidth,
      scrollHeight: node.scrollHeight,
    };
  });

const CASES = [
  ['lower right', 'zoomed out'],
  ['lower right', 'at full size'],
  ['upper left', 'zoomed out'],
  ['upper left', 'at full size'],
] as const;

test('the room that was made for a drag goes with it when it is called off', async ({ page, scene }) => {
  const getOrigin = () => scene.stores.elements.get(scene.boardId)?.content?.canvasOrigin ?? undefined;
  await storeToken(page, scene.owner.token);
  await page.goto(`${scene.origin}/${scene.boardId}`);
  const origin = getOrigin();
  const { left, top } = await getViewport(page);

  await startDrag(page, getNote(page, 'One tree'));
  await moveDrag(page, { x: left + 4, y: top + 4 });
  await expect.poll(getOrigin).not.toEqual(origin);
  await page.keyboard.press('Escape');

  await expect.poll(getOrigin).toEqual(origin);
  await expect(page.getByRole('button', { name: 'Undo' })).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Redo' })).toBeDisabled();
});

for (const [corner, zoom] of CASES) {
  test(`${zoom}, the canvas grows while a note is held at its ${corner} end`, async ({ page, browser, scene }) => {
    const end = { elementId: addNote(scene, 'Bench', 50, 30) };
    const content = { start: { x: 0, y: 0 }, end };
    scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 40, 20), content });
    const onlooker = await browser.newPage();
    for (const each of [onlooker, page]) {
      await storeToken(each, scene.owner.token);
      await each.goto(`${scene.origin}/${scene.boardId}`);
      await expect(getNote(each, 'Bench')).toBeVisible();
    }
    const watched = {
      tree: await getBox(getNote(onlooker, 'One tree')),
      bench: await getBox(getNote(onlooker, 'Bench')),
    };
    if (zoom === 'zoomed out') {
      await page.keyboard.press('ControlOrMeta+-');
      await expect(page.getByRole('button', { name: 'View', exact: true })).toHaveText(/^\d\d%$/);
      await waitForZoom(page);
    }

    const before = await getViewport(page);
    const edge =
      corner === 'upper left'
        ? { x: before.left + 4, y: before.top + 4 }
        : { x: before.right - 4, y: before.bottom - 4 };
    await startDrag(page, getNote(page, 'Bench'));
    await moveDrag(page, edge);
    await expect.poll(async () => (await getViewport(page)).scrollWidth).toBeGreaterThan(before.scrollWidth + 1200);
    await expect.poll(async () => (await getViewport(page)).scrollHeight).toBeGreaterThan(before.scrollHeight + 1200);
    await moveDrag(page, { x: 700, y: 500 });
    await expect(page.locator('.CanvasElement .line-path'), 'the line to the note comes along').toBeInViewport();
    await drop(page);

    await expect
      .poll(async () => {
        const { x, width } = await getBox(getNote(page, 'Bench'));
        return Math.abs(x + width / 2 - 700);
      })
      .toBeLessThanOrEqual(5);
    await expect(getNote(page, 'One tree')).not.toBeInViewport();
    await expect(getNote(onlooker, 'Bench')).not.toBeInViewport();
    expect(await getBox(getNote(onlooker, 'One tree'))).toEqual(watched.tree);

    await page.keyboard.press('ControlOrMeta+z');
    await expect.poll(() => getBox(getNote(onlooker, 'Bench'))).toEqual(watched.bench);
    expect(await onlooker.locator('#canvas-viewport').evaluate((node) => node.scrollLeft + node.scrollTop)).toBe(0);
    await onlooker.close();
  });
}
