import { expect } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { addNote, getNote, getSelectedNotes, test, visitBoard } from './scene.ts';

test('Tab goes from element to element in reading order, and Escape leaves them', async ({ page, scene }) => {
  addNote(scene, 'Far below', 4, 200);
  addNote(scene, 'Beside', 60, 6);
  await visitBoard(page, scene);
  const element = (name: string) => page.getByRole('group', { name });

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await expect(element('Note: Beside')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Far below')).toBeFocused();
  await expect(element('Note: Far below')).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('Shift+Tab');
  await expect(getSelectedNotes(page)).toHaveText(['Beside']);

  for (let press = 0; press < 12; press++) await page.keyboard.press('Shift+ArrowRight');
  await expect(element('Note: Beside')).toBeInViewport({ ratio: 1 });

  await page.keyboard.press('Enter');
  await expect(page.locator('.Card [contenteditable="true"]')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(element('Note: Beside')).toBeFocused();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Escape');
  await expect(getSelectedNotes(page)).toHaveCount(0);
  await page.keyboard.press('Tab');
  await expect(page.locator('#canvas-viewport :focus')).toHaveCount(0);
  await page.keyboard.press('Shift+Tab');
  await expect(element('Note: Far below')).toBeFocused();
});

test('what a key has closed hands the focus on, and what the focus leaves closes', async ({ page, scene }) => {
  scene.seed.add('COLUMN', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Beds' } });
  await visitBoard(page, scene);
  const column = page.getByRole('group', { name: 'Column: Beds 0 cards' });

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(column).toBeFocused();
  await page.keyboard.press('Shift+F10');
  await expect(page.getByRole('menu')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(column).toBeFocused();

  const unsorted = page.getByRole('button', { name: 'Unsorted' });
  await unsorted.press('Enter');
  await expect(page.getByRole('button', { name: 'Close' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(unsorted).toBeFocused();

  const link = page.getByRole('link', { name: 'How to install it' });
  await page.getByRole('button', { name: 'Quick notes' }).press('Enter');
  await expect(link).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Search' })).toBeFocused();
  await expect(link).toHaveCount(0);
});

test('a document that Escape closes hands the focus back to its tile', async ({ page, scene }) => {
  scene.seed.add('DOCUMENT', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Plan' } });
  await visitBoard(page, scene);

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await expect(page.getByRole('dialog', { name: 'Plan' }).getByRole('textbox')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('group', { name: 'Document: Plan' })).toBeFocused();
});
