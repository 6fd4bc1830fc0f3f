// Steps in a board's inbox, for a tab and for the desktop window.
import { expect, type Locator, type Page } from '@playwright/test';
import { drag } from './dragging.ts';

export const getInboxNote = (page: Page, text: string) =>
  page.locator('#Inbox .Card').filter({ has: page.getByText(text, { exact: true }) });

export const expectInbox = (page: Page, texts: string[]) => expect(page.locator('#Inbox .Card')).toHaveText(texts);

export async function openInbox(page: Page) {
  await page.getByRole('button', { name: 'Unsorted' }).click();
  await expect(page.getByRole('heading', { name: 'Unsorted' })).toBeVisible();
}

/** A point of the element's upper or lower edge, from which a drop lands above or below it. */
export async function getEdge(element: Locator, side: 'above' | 'below') {
  const box = await element.boundingBox();
  if (!box) throw new Error(`Not on screen: ${element}`);
  return { x: box.x + 100, y: side === 'above' ? box.y + 4 : box.y + box.height - 4 };
}

/** Starts with the inbox open and this note alone in it. */
export async function dragOutOfInboxAndBack(page: Page, text: string) {
  const noteOnCanvas = page.locator('#canvas-viewport .Card', { hasText: text });
  await expectInbox(page, [text]);

  await drag(page, getInboxNote(page, text), { x: 500, y: 450 });
  await expect(noteOnCanvas).toBeVisible();
  await expect(page.locator('#Inbox')).toContainText('A place to put things while you decide');

  await drag(page, noteOnCanvas, page.locator('#Inbox'));
  await expectInbox(page, [text]);
  await expect(noteOnCanvas).toHaveCount(0);
}
