import type { Page } from '@playwright/test';
import { signUp } from '#server/testing/apiClient.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter } from './accounts.ts';
import type { ScreenPoint } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox } from './pageSteps.ts';

test.use({ hasTouch: true });

/** The palm lands on two points while the finger moves. One of them is lifted, and the other slides towards it. */
async function swipe(page: Page, from: ScreenPoint, by: ScreenPoint, restMs = 0, palm?: ScreenPoint) {
  const browser = await page.context().newCDPSession(page);
  // The times are given, so that a busy machine does not turn a swipe into a rest.
  const startTime = Date.now() / 1000;
  await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [from], timestamp: startTime });
  for (const share of [0.25, 0.5, 0.75, 1]) {
    const touchPoints = [{ x: from.x + by.x * share, y: from.y + by.y * share, id: 0 }];
    if (palm && share > 0.25) touchPoints.push({ x: palm.x - 400 * share, y: palm.y, id: 1 });
    const timestamp = startTime + restMs / 1000 + share / 10;
    if (palm && share === 0.5) {
      const heel = { ...palm, id: 2 };
      const landed = [...touchPoints, heel];
      await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: landed, timestamp });
      await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [heel], timestamp });
    }
    await browser.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints, timestamp });
  }
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('a finger drags a note after resting on it, also into a popup, resizes it by its grip, and otherwise scrolls', async ({
  page,
  service,
}) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [
    { text: 'Touched', x: 10, y: 20 },
    { text: 'Carried', x: 70, y: 20 },
    { text: 'Far away', x: 10, y: 300 },
  ]);
  await enter(page, service.origin, account);
  const note = page.locator('.Element[data-element-id]', { hasText: 'Touched' });
  const getScroll = () => page.locator('#canvas-viewport').evaluate(({ scrollTop }) => scrollTop);
  const [start, scroll] = [await getBox(note), await getScroll()];

  await swipe(page, { x: start.x + 50, y: start.y + 20 }, { x: 200, y: 120 }, 350, {
    x: start.x + 800,
    y: start.y + 100,
  });
  await expect.poll(async () => Math.abs((await getBox(note)).y - start.y - 120)).toBeLessThanOrEqual(5);
  expect((await getBox(note)).width, 'the palm does not zoom').toBe(start.width);
  expect(await getScroll()).toBe(scroll);

  const quickNotes = page.getByRole('button', { name: 'Quick notes' });
  const list = page.getByRole('region', { name: 'From your phone' });
  await quickNotes.tap();
  const [from, to] = [await getBox(page.locator('.Card', { hasText: 'Carried' })), await getBox(list)];
  await swipe(page, { x: from.x + 50, y: from.y + 20 }, { x: to.x - from.x + 50, y: to.y - from.y + 80 }, 350);
  await expect(list.getByText('Carried')).toBeVisible();
  await quickNotes.tap();

  const { x, y, width, height } = await getBox(note);
  if (!(await page.locator('.ElementResizeHandle').isVisible())) await note.tap();
  await swipe(page, { x: x + width - 8, y: y + height - 8 }, { x: 100, y: 0 });
  await expect.poll(async () => Math.abs((await getBox(note)).width - width - 100)).toBeLessThanOrEqual(5);

  await swipe(page, { x: x + 50, y: y + 20 }, { x: 0, y: -120 });
  await expect.poll(getScroll).toBeGreaterThan(scroll);
});
