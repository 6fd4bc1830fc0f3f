import { expect, type Page } from '@playwright/test';
import { drop, moveDrag, reachTool, startDrag } from './dragging.ts';
import { writeNote } from './noteJourney.ts';
import { getNote, type Scene, test, visitBoard } from './scene.ts';

test.use({ serviceWorkers: 'block' });

async function openBoard(page: Page, scene: Scene) {
  await visitBoard(page, scene);
}

function watchFetchedCode(page: Page) {
  const urls: string[] = [];
  page.on('request', (request) => urls.push(request.url()));
  return (pattern: RegExp) => urls.filter((url) => pattern.test(url));
}

test('a developer switches the debug toolbar on, and its markers outlast it', async ({ page, scene }) => {
  const getFetched = watchFetchedCode(page);
  const getButton = (name: string) => page.getByRole('button', { name, exact: true });
  await openBoard(page, scene);
  expect(getFetched(/debug|analytics/i)).toEqual([]);

  await page.evaluate('enableDebugToolbar()');
  await getButton('Drag and Drop').click();
  await page.getByText('Toggle all').click();
  await getButton('Drag and Drop').click();
  await startDrag(page, getNote(page, 'One tree'));
  await moveDrag(page, { x: 500, y: 400 });
  await expect(page.locator('.DebugUIPoint').last()).toHaveAttribute('cx', '500');
  await drop(page);

  await getButton('Toast').click();
  await page.getByText('Some content in here').click();
  await expect(page.getByText('Some content in here')).toHaveCount(0);

  await page.getByRole('complementary', { name: 'Debug tools' }).getByRole('button', { name: 'Zoom' }).click();
  await page.getByText('Show 0,0 origin').click();
  await getButton('Settings').click();
  await page.getByText('Account settings').click();
  await page.getByRole('link', { name: 'Debug' }).click();
  await page.getByText('Enable debug toolbar').click();
  await expect(page.locator('.DebugToolbar')).toHaveCount(0);
  await expect(page.locator('.DebugCanvasDocOrigin')).toBeAttached();
});

test('configured analytics waits for consent, and then names the user and their doings', async ({ page, scene }) => {
  const getFetched = watchFetchedCode(page);
  await page.addInitScript(`
    window.sent = [];
    window.amplitude = new Proxy({}, { get: (_, name) => (first) => sent.push(name + ' ' + first) });
    let config;
    Object.defineProperty(window, '__clientconf', {
      get: () => config,
      set: (served) => (config = { ...served, analytics: { ...served.analytics, enabled: true } }),
    });
  `);
  await openBoard(page, scene);
  await writeNote(page, 'Before', { x: 500, y: 300 });
  expect(await page.evaluate('sent')).toEqual([]);
  expect(getFetched(/analyticsServices/)).toEqual([]);

  await page.evaluate('OnetrustActiveGroups = "C0001,C0002"');
  await writeNote(page, 'After', { x: 500, y: 450 });
  await page.getByRole('button', { name: 'Undo' }).click();
  await startDrag(page, await reachTool(page, 'comment-thread'));
  await expect(async () => {
    await moveDrag(page, getNote(page, 'One tree'));
    await expect(page.locator('.attach-mode-drop-padding')).toBeAttached({ timeout: 1000 });
  }).toPass();
  await drop(page);
  await expect
    .poll(() => page.evaluate('sent'))
    .toEqual(
      expect.arrayContaining([
        `setUserId ${scene.owner.userId}`,
        'logEvent Created element',
        'logEvent Clicked undo button',
        'logEvent Attached comment thread',
      ]),
    );
});
