import type { Locator, Page } from '@playwright/test';
import { signUp } from '#server/testing/apiClient.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter } from './accounts.ts';
import { drag, drop, moveDrag, reachTool, type ScreenPoint, startDrag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox } from './pageSteps.ts';

/** Half a unit of the largest grid: a drop takes the nearest grid point. */
const HALF_GRID_PX = 5;

const NOTES = [
  { text: 'First', x: 10, y: 10 },
  { text: 'Second', x: 50, y: 20 },
  { text: 'Far away', x: 10, y: 300 },
];

const getNotes = (page: Page, text: string) => page.locator('.Element[data-element-id]', { hasText: text });

async function getCentre(locator: Locator): Promise<ScreenPoint> {
  const { x, y, width, height } = await getBox(locator);
  return { x: x + width / 2, y: y + height / 2 };
}

const getDistance = (a: ScreenPoint, b: ScreenPoint) => Math.max(Math.abs(a.x - b.x), Math.abs(a.y - b.y));

const expectNear = (locator: Locator, centre: ScreenPoint, tolerance = HALF_GRID_PX) =>
  expect.poll(async () => getDistance(await getCentre(locator), centre)).toBeLessThanOrEqual(tolerance);

/** A preview follows the pointer softly, so it is measured once it has stood still for some frames. */
async function getRestingCentre(preview: Locator) {
  await preview.evaluate(async (node) => {
    for (let stillFrames = 0, lastBox = ''; stillFrames < 5; ) {
      await new Promise(requestAnimationFrame);
      const box = JSON.stringify(node.getBoundingClientRect());
      stillFrames = box === lastBox ? stillFrames + 1 : 0;
      lastBox = box;
    }
  });
  return getCentre(preview);
}

test.beforeEach(async ({ page, service }) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, NOTES);
  await enter(page, service.origin, account);
});

test('a group lands where its preview stood, and one undo brings it back', async ({ page }) => {
  const [first, second] = [getNotes(page, 'First'), getNotes(page, 'Second')];
  await first.click();
  await second.click({ modifiers: ['ControlOrMeta'] });
  const [firstBefore, secondBefore] = [await getCentre(first), await getCentre(second)];

  const to = { x: firstBefore.x + 123, y: firstBefore.y + 217 };
  await startDrag(page, first);
  await moveDrag(page, to);
  await expectNear(page.locator('.ElementDragPreview', { hasText: 'First' }), to, 1);
  const secondPreview = await getRestingCentre(page.locator('.ElementDragPreview', { hasText: 'Second' }));
  await expect(second).toHaveClass(/dragging/);
  await drop(page);

  await expectNear(first, to);
  await expectNear(second, secondPreview);
  await expect(second).not.toHaveClass(/dragging/);

  await page.keyboard.press('ControlOrMeta+z');
  await expectNear(first, firstBefore, 0.5);
  await expectNear(second, secondBefore, 0.5);
});

test('Escape, or a drop beside the canvas, leaves the note where it was', async ({ page }) => {
  const note = getNotes(page, 'First');
  const before = await getCentre(note);

  await startDrag(page, note);
  await moveDrag(page, { x: 700, y: 500 });
  await page.keyboard.press('Escape');
  await expect(page.locator('.ElementDragPreview')).toHaveCount(0);
  await page.mouse.up();
  await drag(page, note, { x: 700, y: 10 });

  await expectNear(note, before, 0.5);
  await expect(note).not.toHaveClass(/dragging/);
});

test('Alt drops a copy, and Shift keeps the row', async ({ page }) => {
  const notes = getNotes(page, 'First');
  const before = await getCentre(notes);
  const originalId = await notes.getAttribute('data-element-id');
  const original = page.locator(`.Element[data-element-id="${originalId}"]`);

  await drag(page, original, { x: before.x + 500, y: before.y + 60 }, { modifiers: ['Alt', 'Shift'] });

  await expect(notes).toHaveCount(2);
  await expectNear(original, before, 0.5);
  await expectNear(notes.and(page.locator(`:not([data-element-id="${originalId}"])`)).locator('.Card'), {
    ...before,
    x: before.x + 500,
  });
  await page.keyboard.press('ControlOrMeta+z');
  await expect(notes).toHaveCount(1);
});

test('the canvas scrolls while a note is held at its edge', async ({ page }) => {
  const viewport = page.locator('#canvas-viewport');
  const { y, height } = await getBox(viewport);
  const note = getNotes(page, 'First');

  await startDrag(page, note);
  await moveDrag(page, { x: 700, y: y + height - 25 });
  await expect.poll(() => viewport.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(200);
  await moveDrag(page, { x: 700, y: 400 });
  await drop(page);

  await expectNear(note, { x: 700, y: 400 });
});

test('a new note lands where its preview stood', async ({ page }) => {
  await startDrag(page, await reachTool(page, 'card'));
  await moveDrag(page, { x: 604, y: 457 });
  const preview = await getRestingCentre(page.locator('.ElementDragPreview'));
  await drop(page);

  await expectNear(page.locator('.Element[data-element-id]', { has: page.locator('.editing') }), preview);
});

test('the mouse selects words in a note that is edited, and drags the note once editing has ended', async ({
  page,
}) => {
  const note = getNotes(page, 'First');
  const { x, y, height } = await getBox(note);
  await note.click();
  await note.click();
  await expect(note.locator(':focus')).toBeAttached();

  await drag(page, { x: x + 150, y: y + height / 2 }, { x: x + 16, y: y + height / 2 });
  expect(await page.evaluate(() => String(getSelection()))).toBe('First');

  await page.keyboard.type('First thing');
  await page.keyboard.press('Escape');
  await drag(page, note, { x: 700, y: 500 });
  await expectNear(getNotes(page, 'First thing'), { x: 700, y: 500 });
});
