import type { Locator, Page } from '@playwright/test';

export const getButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** What is not on screen has a box that fails every comparison. */
export const getBox = async (locator: Locator) =>
  (await locator.boundingBox()) ?? { x: NaN, y: NaN, width: NaN, height: NaN };

/** Names in braces are keys. */
export async function typeKeys(page: Page, keys: string) {
  for (const [index, part] of keys.split(/[{}]/).entries()) {
    await (index % 2 ? page.keyboard.press(part) : page.keyboard.type(part));
  }
}
