import { writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { findEmbed } from '#common/links/embeds.ts';
import { isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { createPng, createSilence, RED_BMP, RED_FILM, RED_PDF } from '#server/testing/sampleFiles.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { drag, waitForPaint } from './dragging.ts';
import { dragFiles, dropFiles, type SampleFile } from './dropFiles.ts';
import { getOverlay, RECONNECTION } from './offlineFixtures.ts';
import { getBox, typeKeys } from './pageSteps.ts';
import { addNote, getNote, type Scene, storeToken, test, visitBoard } from './scene.ts';

/** Without it, the page does not learn what the storage has answered. */
const ANY_ORIGIN = { 'Access-Control-Allow-Origin': '*' };

const NOTES: SampleFile = { name: 'notes.txt', type: 'text/plain', data: 'Plant in May' };

const getStored = ({ stores, boardId }: Scene, type: string) =>
  stores.elements
    .getChildren(boardId)
    .filter(({ elementType, location }) => elementType === type && location?.section !== 'DELETED');

test('dropped files are stored, shown in another window, and taken back by one undo', async ({
  page,
  scene,
  context,
}) => {
  const other = await context.newPage();
  await visitBoard(other, scene);
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();

  const picture = { name: 'pond', type: '', data: await createPng(60, 30) };
  await dropFiles(page, [NOTES, picture, { name: 'setup.exe', type: '', data: 'MZ' }], 500, 350);
  await expect(page.getByText('.exe files are not supported')).toBeVisible();
  // The next key is meant for them.
  await expect(page.locator('.File')).toHaveClass(/selected/);
  await page.keyboard.press('Escape');
  await expect(other.locator('.File')).toHaveText(/notes\.txt12 B/);
  await expect
    .poll(() => getStored(scene, 'IMAGE')[0]?.content?.image)
    .toMatchObject({ width: 60, regular: expect.any(String) });

  await page.keyboard.press('ControlOrMeta+z');
  await expect(other.locator('.File')).toHaveCount(0);
  expect(getStored(scene, 'IMAGE')).toEqual([]);

  await page.keyboard.press('ControlOrMeta+Shift+z');
  await other.locator('.File .FileIcon').dblclick();
  await expect(other.frameLocator('.FileModalNativeView').getByText('Plant in May')).toBeVisible();
  await other.close();

  // The words go on after a drop, which is an undo step of its own.
  await getNote(page, 'One tree').click();
  await typeKeys(page, '{Enter}ss');
  const unsorted = page.locator('.InboxClosed');
  const { x, y } = await getBox(unsorted);
  await dropFiles(page, [NOTES], x + 5, y + 5);
  await expect(unsorted).toHaveText(/1$/);
  await page.keyboard.press('Backspace');
  await dropFiles(page, [NOTES], 800, 350);
  await expect(page.locator('.File')).toHaveCount(2);
  await page.keyboard.type(' and ferns');
  await expect(getNote(page, 'One trees and ferns')).toBeVisible();
  await typeKeys(page, '{Escape}{ControlOrMeta+z}{ControlOrMeta+z}');
  await expect(page.locator('.File')).toHaveCount(1);
  await expect(getNote(page, /One trees$/)).toBeVisible();
});

test('whoever writes in a cell or draws goes on with it after a file is dropped', async ({ page, scene }) => {
  const content = { tableContent: { data: [[{ value: 'Elm' }]], colWidthsGU: [12] }, width: 12 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 4), content });
  await visitBoard(page, scene);
  const cell = page.locator('.Table').getByRole('cell');
  const { x, y } = await getBox(cell);
  await page.mouse.click(x + 20, y + 10);
  await expect(page.locator('.GridSurface')).toBeVisible();
  await page.keyboard.type('Oak');
  await dropFiles(page, [NOTES], 500, 350);
  await expect(page.locator('.File')).toHaveCount(1);
  await typeKeys(page, ' tree{Enter}');
  await expect(cell).toHaveText('Oak tree');

  await typeKeys(page, '{Escape}{Escape}d');
  const drawing = page.getByRole('img', { name: 'Drawing canvas' });
  await expect(drawing).toBeVisible();
  await dropFiles(page, [NOTES], 800, 350);
  await expect(page.locator('.File')).toHaveCount(2);
  await drag(page, { x: 500, y: 600 }, { x: 700, y: 600 });
  await expect(drawing.locator('path')).toHaveCount(1);
});

test('a picture that is dropped at the lower edge is selected, and the board stays where it is', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  const data = await createPng(60, 120);
  const selected = page.locator('.Image.selected');
  // The first one has to load its code, and has no height until then.
  for (const [count, y] of [350, 800].entries()) {
    await dropFiles(page, [{ name: `pond ${count}.png`, type: 'image/png', data }], 500 + 400 * count, y);
    await expect(page.locator('.Image')).toHaveCount(count + 1);
    await expect(selected).toHaveCount(1);
  }
  expect((await getBox(selected)).y).toBeCloseTo(800, -1);
});

test('files that are dropped at once stand clear of each other, and make way for one that turns into a card', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  const long = { ...NOTES, name: 'Minutes of the meeting on the new trees in the courtyard, with all comments.txt' };
  const others = ['second.txt', 'third.txt', 'fourth.txt'].map((name) => ({ ...NOTES, name }));
  await dropFiles(page, [long, ...others], 300, 300);
  const files = page.locator('.File');
  await expect(files).toHaveCount(4);
  await expect(page.getByText('12 B')).toHaveCount(4);
  const getFile = (name: string) => getBox(files.filter({ hasText: name }));

  const [first, fourth] = [await getFile('Minutes'), await getFile('fourth.txt')];
  const gap = fourth.y - first.y - first.height;
  expect(gap).toBeGreaterThanOrEqual(0);
  expect(gap).toBeLessThan(60);

  await files.filter({ hasText: 'second.txt' }).click();
  await page.locator('.DisplayModeTool').click();
  await expect(async () => {
    const [card, third] = [await getFile('second.txt'), await getFile('third.txt')];
    expect(card.width).toBeGreaterThan(200);
    expect(third.y).toBeGreaterThanOrEqual(card.y + card.height);
  }).toPass();
});

test('a file that rests on a board opens it, and leaves undo and selection as they were', async ({ page, scene }) => {
  const innerId = scene.seed.add('BOARD', scene.boardId, {
    location: { parentId: scene.boardId, section: 'CANVAS', position: { x: 50, y: 4, score: 1 } },
    content: { title: 'Plans' },
  });
  await visitBoard(page, scene);
  const icon = await page.locator('.board-tile .drag-handle').boundingBox();
  await dragFiles(page, [NOTES], (icon?.x ?? 0) + 20, (icon?.y ?? 0) + 20, ['dragenter', 'dragover', 'dragover']);
  await expect(page).toHaveURL(new RegExp(innerId));
  await dropFiles(page, [NOTES], 500, 350);

  const file = page.locator('.File');
  await file.click();
  await expect(page.locator('.File.selected')).toBeVisible();
  await page.mouse.click(900, 700);
  await expect(page.locator('.File.selected')).toBeHidden();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(file).toBeHidden();
});

test('on a new board, the templates that are offered are not in the way of a file', async ({ page, scene }) => {
  const { seed, owner } = scene;
  const boardId = seed.add('BOARD', owner.homeId, { meta: { creator: owner.userId, createdTime: Date.now() } });
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  const { x, y } = await getBox(page.getByRole('heading', { name: 'Start from a template' }));
  for (const steps of [['dragenter'], ['dragover', 'drop']]) await dragFiles(page, [NOTES], x, y, steps);
  await expect(page.locator('.File')).toContainText('notes.txt');
});

test('a line and a file can be dropped onto a film of another site while it plays', async ({ page, scene }) => {
  const url = 'https://vimeo.com/1';
  const content = { url, showMedia: true, link: { url }, ...findEmbed(url) };
  scene.seed.add('LINK', scene.boardId, { location: onCanvas(scene.boardId, 50, 4), content });
  await page.route(/player\.vimeo/, (route) => route.fulfill({ contentType: 'text/html', body: 'Pond' }));
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Play' }).click();
  const film = page.locator('.RichMedia iframe');
  const { x, y } = await getBox(film);

  await getNote(page, 'One tree').click();
  await drag(page, page.locator('.QuickLineHandle'), film);
  await expect(page.locator('.CanvasElement .Line')).toBeAttached();

  // Only the browser itself gives a frame what is dragged over it.
  const browser = await page.context().newCDPSession(page);
  const data = { items: [], files: [resolve('package.json')], dragOperationsMask: 1 };
  for (const type of ['dragEnter', 'dragOver', 'dragOver', 'drop'] as const) {
    const distance = type === 'dragEnter' ? -20 : 50;
    await browser.send('Input.dispatchDragEvent', { type, x: x + distance, y: y + distance, data });
    await waitForPaint(page);
  }
  await expect(page.locator('.File')).toContainText('package.json');
});

test('a chosen file lands in the inbox, gets a preview and takes a caption', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  await page
    .locator('.UploadForm input')
    .setInputFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: RED_PDF });

  const file = page.locator('.Inbox .File');
  await expect(file).toContainText('Download', { timeout: 20_000 });
  await file.locator('.FileIcon').click();
  await page.locator('.DisplayModeTool').click();
  await expect(file.locator('.FilePreview')).toBeVisible();

  await page.keyboard.type('Seen from above');
  await expect(file.locator('.Caption')).toHaveText('Seen from above');
  await page.keyboard.press('Escape');
  await expect.poll(() => JSON.stringify(getStored(scene, 'FILE')[0]?.content?.caption)).toContain('Seen from above');
});

test('a format that only browsers read becomes a picture, and a damaged picture shows as far as it goes', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  const samples = [
    { name: 'scan.bmp', type: 'image/bmp', data: RED_BMP },
    { name: 'torn.png', type: 'image/png', data: (await createPng(64, 64)).subarray(0, -30) },
  ];
  await dropFiles(page, samples, 500, 350);
  await expect
    .poll(() => getStored(scene, 'IMAGE').map(({ content }) => content?.image))
    .toEqual(
      expect.arrayContaining([
        expect.objectContaining({ width: 1, regular: expect.any(String) }),
        expect.objectContaining({ width: 64, hasError: true }),
      ]),
    );
  await page.reload();
  await expect(page.locator('.Image img')).toHaveCount(2);
});

test('a film gets a picture of its own, and silences the sound before it', async ({ page, scene }) => {
  await visitBoard(page, scene);
  const film = { name: 'pond.webm', type: 'video/webm', data: RED_FILM };
  await dropFiles(page, [film, { name: 'rain.wav', type: 'audio/wav', data: createSilence(60) }], 500, 350);
  await expect
    .poll(() => getStored(scene, 'FILE').map(({ content }) => content?.image), { timeout: 30_000 })
    .toContainEqual(expect.objectContaining({ width: 32, height: 16, large: expect.any(String) }));

  const sound = page.locator('.File', { hasText: 'rain.wav' });
  await getNote(page, 'One tree').click();
  await typeKeys(page, '{Enter},');
  await sound.getByRole('button', { name: 'Play' }).click();
  await expect(sound.getByRole('button', { name: 'Pause' })).toBeVisible();
  await page.keyboard.type(' in the rain');
  await expect(getNote(page, 'One tree, in the rain')).toBeVisible();
  const player = page.locator('.File', { hasText: 'pond.webm' });
  await player.getByRole('button', { name: 'Play' }).click();
  await expect(sound.getByRole('button', { name: 'Play' })).toBeVisible();

  await player.getByRole('button', { name: 'Full screen' }).click();
  await expect(player.locator('video')).toBeFocused();
  await page.evaluate(() => document.exitFullscreen());
  await expect(page.locator('.Card [contenteditable=true]')).toBeFocused();
  await player.locator('.FileIcon').click();
  await player.getByRole('button', { name: 'Full screen' }).click();
  await expect(player.locator('video')).toBeFocused();
  await page.keyboard.press('Delete');
  await page.evaluate(() => document.exitFullscreen());
  await expect(player.locator('.control-button').first()).toBeFocused();
});

test('pasted pictures cover no card, and a text says that it takes none', async ({ page, scene }) => {
  addNote(scene, 'In the middle', 50, 50);
  await visitBoard(page, scene);
  const bytes = [...(await createPng(400, 600))];
  const paste = (count = 1) =>
    page.evaluate((copies) => {
      const clipboardData = new DataTransfer();
      for (const data of copies)
        clipboardData.items.add(new File([new Uint8Array(data)], 'image.png', { type: 'image/png' }));
      // Browsers copy the markup of a picture, too, and word processors a blank.
      clipboardData.setData('text/html', '<img src="https://example.com/pond.png">');
      clipboardData.setData('text/plain', ' ');
      const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
      document.activeElement?.dispatchEvent(event);
    }, Array(count).fill(bytes));

  await getNote(page, 'In the middle').click();
  await paste();
  await expect(page.locator('.Image img').first()).toBeVisible();
  // The next key is meant for the picture.
  await expect(page.locator('.CanvasElement .selected')).toHaveClass(/Image/);
  const [picture, note] = [await getBox(page.locator('.Image')), await getBox(getNote(page, 'In the middle'))];
  expect(picture.x >= note.x + note.width || picture.x + picture.width <= note.x).toBe(true);

  await paste(3);
  await expect(page.locator('.Image img')).toHaveCount(4);
  const boxes = await Promise.all((await page.locator('.Image, .Card').all()).map(getBox));
  expect(boxes.filter((box) => boxes.some((other) => other !== box && isOverlapping(other, box)))).toEqual([]);

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Enter');
  await expect(getNote(page, 'One tree').locator('[contenteditable]')).toBeFocused();
  await page.keyboard.press('Control+a');
  await paste();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'A text holds no pictures or files' })).toBeVisible();
});

test('pictures open, and lead on to each other, while they are still being sent', async ({ page, scene }) => {
  await page.route('**/storage/**', () => {});
  await visitBoard(page, scene);
  const data = await createPng(60, 30);
  const pictures = ['pond.png', 'gate.png'].map((name) => ({ name, type: 'image/png', data }));
  const logo = { name: 'logo.svg', type: 'image/svg+xml', data: '<svg xmlns="http://www.w3.org/2000/svg"/>' };
  await dropFiles(page, [...pictures, logo], 500, 350);
  await expect(page.locator('.Image img')).toHaveCount(3);
  await expect(page.locator('.Image.transparent')).toHaveCount(1);
  await page.locator('.Image').first().dblclick();
  const modal = page.locator('.ImageModal');
  await expect(modal.getByText('Uploading image...')).toBeVisible();
  await expect(modal.getByRole('button', { name: 'Next' })).toBeVisible();
});

test('an upload goes on however often the line breaks, and a failed one leaves nothing behind', async ({
  page,
  scene,
}) => {
  await page.route('**/storage/**', (route) => route.abort(), { times: 3 });
  const proxysPage = { status: 404, headers: ANY_ORIGIN, body: '<h1>404 Not Found</h1>' };
  await page.route('**/storage/**', (route) => route.fulfill(proxysPage), { times: 1 });
  await visitBoard(page, scene);
  await dropFiles(page, [NOTES], 500, 350);
  await expect(page.getByText('Uploading 1 file')).toBeVisible();
  await expect.poll(() => getStored(scene, 'FILE')[0]?.content?.file, { timeout: 60_000 }).toMatchObject({ size: 12 });

  await page.route('**/storage/**', (route) => route.fulfill({ status: 403, headers: ANY_ORIGIN }));
  await dropFiles(page, [{ ...NOTES, name: 'more.txt' }], 800, 350);
  await expect(page.getByText('"more.txt" failed to upload')).toBeVisible();
  await expect.poll(() => getStored(scene, 'FILE')).toHaveLength(1);
});

test('a picture stored under an earlier address shows, and a broken-off upload can be made up for', async ({
  page,
  scene,
}) => {
  const { seed, stores, boardId } = scene;
  const at = (x: number) => ({ parentId: boardId, section: 'CANVAS', position: { x, y: 20, score: x } }) as const;
  const stored = { filesOrigin: 'http://127.0.0.1:1', name: 'pond.png', contentType: 'image/png' };
  const image = { original: await stores.storage.add(await createPng(60, 30), stored), width: 60, height: 30 };
  seed.add('IMAGE', boardId, { location: at(4), content: { image } });
  seed.add('FILE', boardId, { location: at(44), content: { displayMode: 'ICON_VIEW', uploadFilename: NOTES.name } });
  await visitBoard(page, scene);
  await expect(page.locator('.Image img')).toHaveJSProperty('naturalWidth', 60);

  const chooser = page.waitForEvent('filechooser');
  await page.locator('.FileIconView', { hasText: NOTES.name }).getByText('Choose a file').click();
  await (await chooser).setFiles({ name: NOTES.name, mimeType: NOTES.type, buffer: Buffer.from(NOTES.data) });
  await expect.poll(() => getStored(scene, 'FILE')[0]?.content?.file).toMatchObject({ size: 12 });
});

test('an undo breaks off an upload without a notice, a redo sends it, and a refusal by the storage is told', async ({
  page,
  scene,
}) => {
  await page.route('**/storage/**', () => undefined, { times: 1 });
  await visitBoard(page, scene);

  const sending = page.waitForRequest('**/storage/**');
  await dropFiles(page, [NOTES], 500, 350);
  const request = await sending;
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => request.failure()?.errorText).toBe('net::ERR_ABORTED');
  await expect(page.getByText(/Uploading|failed to upload/)).toHaveCount(0);

  await page.keyboard.press('ControlOrMeta+Shift+z');
  await expect.poll(() => getStored(scene, 'FILE')[0]?.content?.file).toMatchObject({ size: 12 });
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => getStored(scene, 'FILE')).toEqual([]);

  await page.route('**/storage/**', (route) => route.continue({ url: route.request().url().replace(/\?.*/, '') }));
  const answering = page.waitForResponse('**/storage/**');
  await dropFiles(page, [NOTES], 500, 350);
  expect((await answering).status()).toBe(403);
  await expect(page.getByText('"notes.txt" failed to upload')).toBeVisible();
  await expect.poll(() => getStored(scene, 'FILE')).toEqual([]);
});

test('what is dropped and pasted while the line is cut waits for it, also after ten seconds', async ({
  page,
  scene,
}) => {
  const line = await startFaultyProxy(Number(new URL(scene.origin).port));
  await storeToken(page, scene.owner.token);
  await page.goto(`${line.origin}/${scene.boardId}`);
  await expect(page.getByText('One tree')).toBeVisible();
  await page.waitForLoadState('networkidle');

  line.cut();
  await dropFiles(page, [NOTES], 500, 350);
  await expect(getOverlay(page)).toBeVisible(RECONNECTION);
  // Only a drag of the browser's own finds what lies under the pointer anew.
  const path = test.info().outputPath('plan.txt');
  await writeFile(path, 'Plant in June');
  const browser = await page.context().newCDPSession(page);
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    const data = { items: [], files: [path], dragOperationsMask: 1 };
    await browser.send('Input.dispatchDragEvent', { type, x: 800, y: 350, data });
  }
  await page.evaluate(() => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', 'Water in July');
    document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  });

  line.mend();
  await expect
    .poll(
      () =>
        getStored(scene, 'FILE')
          .map(({ content }) => Number(content?.file?.size))
          .sort(),
      RECONNECTION,
    )
    .toEqual([12, 13]);
  await expect(page.getByText('Water in July')).toBeVisible();
  await page.close();
  await line.dispose();
});
