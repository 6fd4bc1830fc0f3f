import type { Locator, Page } from '@playwright/test';

export const getButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** What is not on screen has a box that fails every comparison. */
export const getBox = async (locator: Locator) =>
  (await locator.boundingBox()) ?? { x: NaN, y: NaN, width: NaN, height: NaN };

/** Focuses a control as the keyboard does, and says whether nothing around it cuts its ring. */
export async function hasWholeFocusRing(control: Locator) {
  await control.page().keyboard.press('Tab');
  await control.focus();
  return control.evaluate((node) => {
    const { outlineOffset, outlineWidth } = getComputedStyle(node);
    const reach = Number.parseFloat(outlineOffset) + Number.parseFloat(outlineWidth);
    const ring = node.getBoundingClientRect();
    for (let parent = node.parentElement; parent; parent = parent.parentElement) {
      if (getComputedStyle(parent).overflow === 'visible') continue;
      const { left, top, right, bottom } = parent.getBoundingClientRect();
      const room = Math.min(ring.left - left, ring.top - top, right - ring.right, bottom - ring.bottom);
      if (room < reach - 0.5) return false;
    }
    return reach >= 0;
  });
}

/** Whatever slides or fades in has arrived: before that its place says little. */
export const waitForRest = (page: Page) =>
  page.evaluate(async () => {
    const animations = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1);
    await Promise.allSettled(animations.map(({ finished }) => finished));
  });

/** Names in braces are keys. */
export async function typeKeys(page: Page, keys: string) {
  for (const [index, part] of keys.split(/[{}]/).entries()) {
    await (index % 2 ? page.keyboard.press(part) : page.keyboard.type(part));
  }
}

/** A zoom counts from when the board has come to rest, which is a little after its last movement. */
export const waitForZoom = (page: Page) =>
  page.locator('.canvas-document').evaluate(async (node: HTMLElement) => {
    for (let before: string | undefined; before !== node.style.transform; ) {
      before = node.style.transform;
      await new Promise((resolve) => setTimeout(resolve, 200));
      await new Promise(requestAnimationFrame);
    }
  });

/** Goes to a route as a link on the page does, without a reload. */
export const followRoute = (page: Page, path: string) =>
  page.evaluate((to) => {
    history.pushState(null, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

/** Code that is asked for from now on waits until the answered function is called. */
export async function holdCode(page: Page, pattern: RegExp) {
  const { promise: mayArrive, resolve: letArrive } = Promise.withResolvers<void>();
  await page.route(pattern, (route) => mayArrive.then(() => route.continue()));
  return letArrive;
}

/** What a phone tells the page when its user turns to another application. */
export const hide = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' });
    document.dispatchEvent(new Event('visibilitychange'));
  });

/** Ends the page as a crash does. */
export async function die(page: Page) {
  const crash = page.waitForEvent('crash');
  page.goto('chrome://crash').catch(() => {});
  await crash;
}
