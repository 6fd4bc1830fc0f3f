import { readFile } from 'node:fs/promises';
import { devices, expect } from '@playwright/test';
import { sortBy } from 'es-toolkit';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { ElementImage } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { HUGE_BMP } from '#server/testing/sampleFiles.ts';
import { waitForPaint } from './dragging.ts';
import { getBox, holdCode, waitForRest } from './pageSteps.ts';
import { addNote, getNote, type Scene, test, visitBoard } from './scene.ts';

const getStored = ({ stores, boardId }: Scene, type: string) =>
  stores.elements
    .getChildren(boardId)
    .filter(({ elementType }) => elementType === type)
    .map(({ content }) => content);

test('a picture is found, dragged onto the board and turned, and one undo turns it back', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await page.locator('.popup-trigger-image').click();
  const search = page.getByPlaceholder('Search images...');
  const { width } = await getBox(search);
  for (const words of ['Oak trees in autumn', 'Old garden gates', 'Roses on a brick wall', 'Sunset hills']) {
    await search.fill(words);
    await page.keyboard.press('Enter');
  }
  expect((await getBox(search)).width).toBeCloseTo(width, 0);
  await expect(page.locator('.ImageSearchResultList img')).toHaveCount(1);
  await page.locator('.ImageSearchResultList .DraggableElementCreationTool').click();
  await expect(page.getByRole('tooltip')).toHaveText('Drag me');
  await page.mouse.down();
  await page.mouse.move(850, 400, { steps: 8 });
  await page.mouse.up();

  await page.locator('.Element .Image').dblclick();
  await expect(page.locator('.ImageModal button')).not.toHaveCount(0);
  await page.emulateMedia({ media: 'print' });
  await expect(page.locator('.ImageModal button:visible')).toHaveCount(0);
  await page.emulateMedia({ media: null });
  await page.getByRole('button', { name: 'Crop/rotate' }).click();
  await page.getByRole('button', { name: 'Rotate', exact: true }).click();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect.poll(() => getStored(scene, 'IMAGE')).toMatchObject([{ image: { width: 1066, height: 1600 } }]);

  await expect(page.getByRole('button', { name: 'Crop/rotate' })).toBeVisible();
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => getStored(scene, 'IMAGE')).toMatchObject([{ image: { width: 1600, height: 1066 } }]);
  await page.keyboard.press('ControlOrMeta+z');
  await page.keyboard.press('ControlOrMeta+Shift+z');
  await expect.poll(() => getStored(scene, 'IMAGE')).toMatchObject([{ image: { width: 1066, height: 1600 } }]);

  await page.keyboard.press('Escape');
  await expect(page.locator('.ImageModal')).toBeHidden();
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => getStored(scene, 'IMAGE')).toMatchObject([{ image: { width: 1600, height: 1066 } }]);
});

for (const [holder, noteTop] of [
  ['a board', 16],
  ['a column', 27],
] as const)
  test(`what stands below a picture in ${holder} makes way when that is turned upright, and comes back with it`, async ({
    page,
    scene,
  }) => {
    const { seed, boardId } = scene;
    const corner = onCanvas(boardId, 50, 4);
    const location = holder === 'a board' ? corner : inList(seed.add('COLUMN', boardId, { location: corner }));
    const image = { original: '/apple-touch-icon.png', width: 400, height: 200 };
    seed.add('IMAGE', location.parentId, { location, content: { image, width: 20 } });
    addNote(scene, 'Below', 50, noteTop);
    await visitBoard(page, scene);
    await getNote(page, 'Below').click();
    await page.keyboard.press('ArrowRight');
    const getPlaces = async () => {
      const [picture, note] = [
        await getBox(page.locator('.CanvasElement .Image')),
        await getBox(getNote(page, 'Below')),
      ];
      return { isUpright: picture.height > picture.width, gap: Math.round(note.y - picture.y - picture.height) };
    };
    const before = await getPlaces();

    async function turn() {
      await page.locator('.Image').click();
      await page.locator('#toolbar').getByText('Crop').click();
      await page.getByRole('button', { name: 'Rotate', exact: true }).click();
      await page.getByRole('button', { name: 'Save', exact: true }).click();
      await expect.poll(getPlaces).toEqual({ ...before, isUpright: true });
      await page.keyboard.press('Escape');
      await expect(page.locator('.ImageModal')).toBeHidden();
    }

    // On a slow line, the new picture is shown long before it is stored.
    const refusal = Promise.withResolvers<void>();
    await page.route('**/storage/**', (route) => refusal.promise.then(() => route.fulfill({ status: 400 })));
    await turn();
    await page.keyboard.press('ControlOrMeta+z');
    await expect.poll(getPlaces).toEqual(before);

    await turn();
    refusal.resolve();
    await page.getByRole('alertdialog').press('Escape');
    await expect.poll(getPlaces).toEqual(before);
    const { x } = await getBox(getNote(page, 'Below'));
    await page.keyboard.press('ControlOrMeta+z');
    await expect.poll(async () => (await getBox(getNote(page, 'Below'))).x).toBeLessThan(x);
    expect(await getPlaces()).toEqual(before);
  });

test('a long, narrow picture is as high as the dialog while it is cropped', async ({ page, scene }) => {
  const image = { original: '/apple-touch-icon.png', width: 300, height: 4200 };
  scene.seed.add('IMAGE', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { image, width: 10 } });
  await visitBoard(page, scene);
  await page.locator('.Image').click();
  await page.locator('#toolbar').getByText('Crop').click();
  await expect.poll(async () => (await getBox(page.locator('.ImageCropEditor'))).height).toBeGreaterThan(500);
});

test('a picture before which windows would stand still is a file on its board', async ({ page, scene }) => {
  const { seed, boardId, stores } = scene;
  const stored = { filesOrigin: 'http://files.test', name: 'wall.png', contentType: 'image/png' };
  const original = await stores.storage.add(HUGE_BMP, stored);
  const add = (image: ElementImage, x: number) =>
    seed.add('IMAGE', boardId, { location: onCanvas(boardId, x, 4), content: { image, width: 30 } });
  add({ original }, 40);
  // As somebody else's window could say it.
  add({ original, regular: original, width: 400, height: 300 }, 80);
  await visitBoard(page, scene);

  const file = page.locator('.Image', { hasText: 'wall.png' });
  await expect(page.getByRole('img', { name: 'Missing image' })).toBeVisible();
  const download = page.waitForEvent('download');
  await file.getByText('Download').click();
  expect(await readFile(await (await download).path())).toEqual(HUGE_BMP);
});

test('a typed address and a dropped one become links, and this machine is not fetched from', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  await page.mouse.click(900, 500, { button: 'right' });
  await page.getByText('New link').click();
  await page.getByLabel('Link address').fill('no address');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Not a valid url')).toBeVisible();
  await page.getByLabel('Link address').fill('garden.example.com/plan');
  await page.keyboard.press('Enter');
  await expect(page.locator('.LinkURL')).toHaveAttribute('href', 'https://garden.example.com/plan');

  await page.locator('.Link').click({ button: 'right' });
  await page.getByText('Edit link address').click();
  await expect(page.getByLabel('Link address')).toBeFocused();
  await page.keyboard.type('pond.example.com');
  await page.mouse.click(500, 650);
  await expect(page.locator('.LinkURL')).toHaveAttribute('href', 'https://pond.example.com');

  // A selected note takes what is typed, not what is dropped elsewhere.
  await page.getByText('One tree').click();
  await page.evaluate(() => {
    for (const [index, address] of [`${location.origin}/login`, location.href].entries()) {
      const dataTransfer = new DataTransfer();
      dataTransfer.setData('text/uri-list', address);
      dataTransfer.setData('text/html', '<a>Log in</a>');
      const init = { clientX: 900, clientY: 300 + 200 * index, dataTransfer, bubbles: true, cancelable: true };
      const target = document.elementFromPoint(init.clientX, init.clientY);
      for (const type of ['dragenter', 'dragover', 'drop']) target?.dispatchEvent(new DragEvent(type, init));
    }
  });
  await expect(page.locator('.Link', { hasText: 'Courtyard garden' }), 'a board has its title').toBeVisible();
  await expect
    .poll(() => getStored(scene, 'LINK').map((content) => content?.link))
    .toContainEqual(expect.objectContaining({ title: '127.0.0.1' }));
});

test('a link that is pasted before the code of links has arrived covers no other one', async ({ page, scene }) => {
  await visitBoard(page, scene);
  const letArrive = await holdCode(page, /assets\/LinkContainer/);
  for (const count of [2, 3]) {
    await page.evaluate(() => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', 'https://pond.example.com');
      document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
    });
    await expect(page.locator('.CanvasElement')).toHaveCount(count);
    await waitForPaint(page);
  }
  letArrive();
  await expect(page.locator('.LinkURL')).toHaveCount(2);
  const boxes = await Promise.all((await page.locator('.Link').all()).map(getBox));
  // On a busy machine either of them makes way.
  const [upper, lower] = sortBy(boxes, ['y']);
  expect(lower.y).toBeGreaterThanOrEqual(upper.y + upper.height);
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  const image = { original: '/apple-touch-icon.png', width: 1800, height: 1200 };
  const file = { filename: 'plan.pdf', type: 'PDF', size: 1000, url: '/apple-touch-icon.png' };
  for (const [type, content, view] of [
    ['IMAGE', { image, width: 30 }, '.ImageModal'],
    ['FILE', { image, file }, '.FileModal'],
    ['DOCUMENT', { title: 'Plan', textContent: convertSimpleStringToTiptapContent('Oak') }, '.DocumentModal'],
  ] as const) {
    test(`two fingers enlarge the page only while something is open by itself: ${type}`, async ({ page, scene }) => {
      const id = scene.seed.add(type, scene.boardId, { location: onCanvas(scene.boardId, 4, 20), content });
      await visitBoard(page, scene);
      await expect(page.locator('html')).toHaveCSS('touch-action', 'pan-x pan-y');
      const browser = await page.context().newCDPSession(page);
      async function pinch(y: number) {
        for (const reach of [30, 45, 60, 75, 90]) {
          const touchPoints = [-reach, reach].map((x) => ({ x: 206 + x, y }));
          await browser.send('Input.dispatchTouchEvent', {
            type: reach === 30 ? 'touchStart' : 'touchMove',
            touchPoints,
          });
        }
        await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      }
      const getScale = () => page.evaluate(() => visualViewport?.scale);

      await page.locator(`.CanvasElement [data-element-id="${id}"]`).dblclick();
      await expect(page.locator(view)).toBeVisible();
      await waitForRest(page);
      await pinch(400);
      await expect.poll(getScale).toBeGreaterThan(1);
      await page.goBack();
      await expect(page.locator(view)).toBeHidden();
      await pinch(20);
      await expect.poll(getScale).toBe(1);
    });
  }
});
