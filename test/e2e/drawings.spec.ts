import { expect, type Locator, type Page } from '@playwright/test';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { drag, reachMoreTool } from './dragging.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { die, getButton } from './pageSteps.ts';
import { addNote, join, test, visitBoard } from './scene.ts';

type Spot = [x: number, y: number];

const getCanvas = (page: Page) => page.getByRole('img', { name: 'Drawing canvas' });
const getSavedStrokes = (page: Page, kind: string) =>
  page.locator(`#canvas-viewport ${kind} .DrawingSvg:not(.grip) path`);

async function stroke(page: Page, first: Spot, ...rest: Spot[]) {
  await page.mouse.move(...first);
  await page.mouse.down();
  for (const spot of rest) await page.mouse.move(...spot, { steps: 3 });
  await page.mouse.up();
}

async function expectMiddleAt(locator: Locator, [x, y]: Spot) {
  await expect(async () => {
    const box = await locator.evaluate((node) => node.getBoundingClientRect());
    expect(Math.hypot(box.x + box.width / 2 - x, box.y + box.height / 2 - y)).toBeLessThan(2);
  }).toPass({ timeout: 5000 });
}

test('somebody who may only comment draws on the board, and the others watch', async ({ browser, scene }) => {
  const ravi = await join(browser, scene, 'Ravi', PERMISSION_VALUES.READ_AND_FEEDBACK);
  await getButton(ravi, 'Draw').click();
  await expect(getCanvas(ravi)).toBeVisible();
  // Mira comes later, and has not heard that he took up the pen.
  const mira = await join(browser, scene, 'Mira');
  // A cursor shows that the live connection stands.
  await expect(async () => {
    await ravi.mouse.move(600, 600);
    await ravi.mouse.move(610, 600);
    await expect(mira.locator('.LiveCursorTypePen .LiveCursorNameTag')).toBeVisible({ timeout: 300 });
  }).toPass();

  await stroke(ravi, [900, 300], [900, 400]);
  await stroke(ravi, [500, 600], [700, 600]);
  await stroke(ravi, [500, 700], [700, 700]);
  await ravi.keyboard.press('ControlOrMeta+z');
  await expect(mira.locator('.LiveDrawingCanvasRenderer path')).toHaveCount(2);

  await ravi.keyboard.press('Escape');
  await expect(mira.locator('.Annotation')).toHaveCount(2);
  await expect(mira.locator('.LiveDrawingCanvasRenderer path')).toHaveCount(0);
  await expectMiddleAt(getSavedStrokes(ravi, '.Annotation').first(), [900, 350]);

  await ravi.mouse.dblclick(903, 350);
  await expect(mira.locator('.Annotation:visible')).toHaveCount(1);
  await getButton(ravi, 'Select').click();
  await stroke(ravi, [900, 350], [1000, 380]);
  await getButton(ravi, 'Save').click();
  await expectMiddleAt(getSavedStrokes(ravi, '.Annotation').first(), [1000, 380]);
  await expect(mira.locator('.Annotation:visible')).toHaveCount(2);

  await ravi.keyboard.press('ControlOrMeta+z');
  await expectMiddleAt(getSavedStrokes(ravi, '.Annotation').first(), [900, 350]);
});

test('Space turns the pen into the hand that moves the board', async ({ page, scene }) => {
  addNote(scene, 'Far away', 250, 200);
  await visitBoard(page, scene);
  await page.keyboard.press('d');
  await expect(getCanvas(page)).toBeVisible();
  await stroke(page, [500, 600], [700, 600]);
  const drawn = getCanvas(page).locator('path').first();
  const before = await drawn.boundingBox();

  await getButton(page, 'Pen').click();
  await page.keyboard.down('Space');
  await stroke(page, [800, 700], [700, 600]);
  await page.keyboard.up('Space');
  await expect(getCanvas(page).locator('path')).toHaveCount(1);
  const after = await drawn.boundingBox();
  expect([before?.x, before?.y]).toEqual([(after?.x ?? 0) + 100, (after?.y ?? 0) + 100]);
});

test('a sketch keeps what is drawn in it, however its editor is left', async ({ browser, scene }) => {
  const page = await join(browser, scene, 'Mira');
  const saved = getSavedStrokes(page, '.Sketch');
  await drag(page, await reachMoreTool(page, 'sketch'), { x: 800, y: 500 });
  await page.getByText('Double click to start drawing').dblclick();

  await getButton(page, 'Stroke color').click();
  await getButton(page, 'Red').click();
  await getButton(page, 'Stroke color').click();
  await getButton(page, 'Custom color...').click();
  await page.getByRole('slider', { name: 'Shade' }).press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Custom color' })).toHaveCount(0);
  await stroke(page, [500, 300], [900, 300]);
  await stroke(page, [500, 500], [900, 500]);
  // From beside the paper onto it.
  await stroke(page, [20, 450], [600, 450]);
  await page.keyboard.press('e');
  await stroke(page, [700, 400], [700, 600]);
  await page.mouse.click(20, 450);
  await expect(saved).toHaveCount(1);
  await expect(saved).toHaveCSS('stroke', 'rgb(250, 85, 85)');

  await page.locator('.Sketch').dblclick();
  await expect(getCanvas(page)).toBeVisible();
  await stroke(page, [500, 400], [900, 400]);
  await page.reload();
  await expect(getCanvas(page).locator('path')).toHaveCount(2);

  await stroke(page, [500, 450], [900, 450]);
  await getButton(page, 'Discard').click();
  await expect(getCanvas(page)).toBeHidden();
  await expect(saved).toHaveCount(2);

  await page.keyboard.down('Space');
  await expect(getCanvas(page)).toBeVisible();
  // A key that is held down repeats.
  await page.keyboard.down('Space');
  await page.keyboard.up('Space');
  await stroke(page, [500, 250], [900, 250]);
  await page.keyboard.press('Space');
  await expect(getCanvas(page)).toBeHidden();
  await expect(saved).toHaveCount(3);

  await page.locator('.Sketch').dblclick();
  await stroke(page, [500, 350], [900, 350]);
  const ravi = await join(browser, scene, 'Ravi');
  await getButton(ravi, 'Take over from Mira').click();
  await expect(getSavedStrokes(ravi, '.Sketch')).toHaveCount(4);
  await expect(getCanvas(page)).toHaveCount(0);
  await expect(page.getByText('Someone else is working on this drawing.')).toBeVisible();
  await getButton(page, 'Take over').click();
  await expect(getCanvas(page).locator('path')).toHaveCount(4);
});

test('a page that dies takes the strokes of the last five seconds with it, and no others', async ({
  context,
  scene,
}) => {
  const page = await context.newPage();
  await page.clock.install();
  await visitBoard(page, scene);
  await page.keyboard.press('d');
  await expect(getCanvas(page)).toBeVisible();
  await stroke(page, [500, 600], [700, 600]);
  await page.clock.runFor(5000);

  // The drawing's editor is still open.
  const other = await visitBoard(await context.newPage(), scene);
  await die(page);
  await expect(other.locator('.Annotation')).toHaveCount(0);
  await other.reload();
  await expect(getSavedStrokes(other, '.Annotation')).toHaveCount(1);
});

test('what is drawn as the connection goes stays in view when it is saved', async ({ page, context, scene }) => {
  const image = { original: '/apple-touch-icon.png', width: 1800, height: 1200 };
  const pictureId = scene.seed.add('IMAGE', scene.boardId, {
    location: onCanvas(scene.boardId, 4, 60),
    content: { image },
  });
  async function drawAndSave() {
    await expect(getCanvas(page)).toBeVisible();
    await stroke(page, [600, 400], [700, 450]);
    await context.setOffline(true);
    await getButton(page, 'Save').click();
  }

  await visitBoard(page, scene);
  await page.keyboard.press('d');
  await drawAndSave();
  await expect(getSavedStrokes(page, '.Annotation')).toBeVisible();
  await context.setOffline(false);

  await page.goto(`/element/${pictureId}?editing-drawing`);
  await drawAndSave();
  await expect(page.locator('.ImageModal .DrawingSvg path')).toBeVisible();
});

test('strokes that were drawn without a line wait for a right that has ended meanwhile', async ({ browser, scene }) => {
  const line = await startFaultyProxy(Number(new URL(scene.origin).port));
  const { userId, token } = await scene.signUp();
  scene.seed.grant(scene.boardId, userId, PERMISSION_VALUES.FULL_ACCESS);
  const context = await browser.newContext();
  const page = await visitBoard(await context.newPage(), { ...scene, origin: line.origin }, token);
  await page.keyboard.press('d');
  await expect(getCanvas(page)).toBeVisible();
  line.cut();
  await stroke(page, [500, 500], [700, 600]);
  await getButton(page, 'Save').click();
  await expect(getCanvas(page)).toBeHidden();

  scene.seed.grant(scene.boardId, userId, PERMISSION_VALUES.READ_ONLY);
  line.mend();
  await expect(page.getByText('What you drew is kept on this device')).toBeVisible(RECONNECTION);
  await page.close();
  scene.seed.grant(scene.boardId, userId, PERMISSION_VALUES.FULL_ACCESS);
  await visitBoard(await context.newPage(), { ...scene, origin: line.origin }, token);
  await expect
    .poll(() =>
      scene.stores.elements.getChildren(scene.boardId).filter((child) => getDrawing(child)?.paths.length === 1),
    )
    .toHaveLength(1);
  await context.close();
  await line.dispose();
});
