import { expect } from '@playwright/test';
import { range } from 'es-toolkit';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { addNote, getNote, getSelectedNotes, storeToken, test, visitBoard } from './scene.ts';

test('marks a phrase and dims the other notes, until a note is edited', async ({ page, scene }) => {
  const hitId = addNote(scene, 'The Café terrace', 50, 4);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}?filter_query=cafe%20terrace&filter_ids=${hitId}&filter_context=search`);
  const getElement = (text: string) => page.locator('.Element', { hasText: text });

  await expect(page.locator('.SearchHighlightSpan')).toHaveText('Café terrace');
  await expect(getElement('One tree')).toHaveCSS('opacity', '0.4');
  await expect(getElement('terrace')).toHaveCSS('opacity', '1');
  await expect(getSelectedNotes(page)).toHaveText('The Café terrace');

  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);
  await expect(getElement('One tree')).toHaveCSS('opacity', '1');
  await page.keyboard.type(' at noon');
  await expect(getSelectedNotes(page)).toHaveText('The Café terrace at noon');
});

test('dims the notes of a crowded board also where they are only sketched', async ({ page, scene }) => {
  for (const index of range(201)) addNote(scene, `Fern ${index}`, (index % 20) * 40, 40 + Math.floor(index / 20) * 20);
  await visitBoard(page, scene);
  await page.keyboard.press('z');
  await expect(page.locator('.Card')).toHaveCount(0);
  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('tree');
  await expect(page.locator('.NoteSketches .filtered-out')).not.toHaveCount(0);
  await expect(page.locator('.NoteSketches .paper:not(.filtered-out *)')).toHaveCount(1);
});

test('scrolls to a note that is not in the page yet, and lets go of it at the next click', async ({ page, scene }) => {
  const farId = addNote(scene, 'Far away', 400, 500);
  addNote(scene, 'Next door', 400, 490);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}?filter_ids=${farId}`);

  await expect(getSelectedNotes(page)).toHaveText('Far away');
  await expect(getSelectedNotes(page)).toBeInViewport({ ratio: 1 });

  await getNote(page, 'Next door').click();
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);
  await expect(getSelectedNotes(page)).toHaveText('Next door');
});

test('scrolls to the label of a level line that begins beside the view', async ({ page, scene }) => {
  const content = { start: { x: 0, y: 0 }, end: { x: 20, y: 0 }, lineLabelEnabled: true, lineLabel: 'Way out' };
  const lineId = scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 150, 10), content });
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}?filter_ids=${lineId}`);
  await expect(page.locator('.LineLabel')).toBeInViewport({ ratio: 1 });
});

test('shows a to-do far down the inbox', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  for (const score of range(60)) seed.add('CARD', boardId, { location: inList(boardId, score) });
  const listId = seed.add('TASK_LIST', boardId, { location: inList(boardId, 60) });
  const taskIds = range(20).map((score) => seed.add('TASK', listId, { location: inList(listId, score) }));
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}?filter_ids=${taskIds.at(-1)}`);
  await expect(page.locator('#Inbox .Task').last()).toBeInViewport({ ratio: 1 });
});

test('leads somebody who may only read to a to-do far down its list', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const listId = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 50, 4) });
  const content = { textContent: convertSimpleStringToTiptapContent('Sweep') };
  const taskIds = range(60).map((score) => seed.add('TASK', listId, { location: inList(listId, score), content }));
  const reader = await scene.signUp();
  seed.grant(boardId, reader.userId, PERMISSION_VALUES.READ_ONLY);
  await storeToken(page, reader.token);
  await page.goto(`/${boardId}?filter_ids=${taskIds.at(-1)}`);
  await expect(page.locator('.Task').last()).toBeInViewport({ ratio: 1 });
});

test('whoever has looked on from a hit stays there until they choose it again', async ({ page, scene }) => {
  addNote(scene, 'Far away', 30, 300);
  addNote(scene, 'On the way', 30, 150);
  await visitBoard(page, scene);
  const canvas = page.locator('#canvas-viewport');
  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('far');
  const hit = page.getByRole('search').getByRole('link', { name: 'Far away' });
  await hit.click();
  await expect(getSelectedNotes(page)).toBeInViewport({ ratio: 1 });
  await expect(canvas).not.toHaveClass(/is-scrolling/);

  await page.mouse.move(500, 500);
  await page.mouse.wheel(0, -1500);
  await expect(getNote(page, 'On the way')).toBeInViewport();
  for (const key of ['Escape', 'ControlOrMeta+f']) {
    await page.keyboard.press(key);
    await page.waitForTimeout(500);
    await expect(getNote(page, 'On the way')).toBeInViewport();
  }

  await hit.click();
  await expect(getNote(page, 'Far away')).toBeInViewport({ ratio: 1 });
});
