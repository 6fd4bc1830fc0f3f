import { expect } from '@playwright/test';
import { range } from 'es-toolkit';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

test.afterEach(({ context }) => context.close());

test('a search points at far matches and leads to those on other boards', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const shedId = seed.add('BOARD', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Shed' } });
  seed.add('CARD', shedId, { location: onCanvas(shedId, 4, 4), content: { textContent: 'Pots for the ferns' } });
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 20, 400) });
  for (const score of range(40)) seed.add('CARD', columnId, { location: inList(columnId, score) });
  seed.add('CARD', columnId, { location: inList(columnId, 40), content: { textContent: 'Far ferns' } });
  await visitBoard(page, scene);

  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('fern');
  await expect(page.locator('.BoardSearchResultEntry')).toHaveCount(2);
  const pointer = page.getByRole('button', { name: '1 match out of view' });
  await expect(pointer).toBeInViewport();
  await pointer.click();
  await expect(getNote(page, 'Far ferns')).toBeInViewport();
  await expect(pointer).toHaveCount(0);
  await expect(page.locator('#canvas-viewport')).not.toHaveClass(/is-scrolling/);
  // Another part of its column stays in view.
  await page.mouse.wheel(0, -1000);
  await expect(pointer).toBeInViewport();
  const inbox = page.getByRole('complementary', { name: 'Unsorted' });
  await expect(inbox).toBeVisible();
  // The search holds it open.
  await expect(inbox.getByRole('button', { name: 'Close' })).toHaveCount(0);

  await page.keyboard.press('ControlOrMeta+f');
  const found = page.getByRole('search').getByRole('link', { name: 'Pots for the ferns' });
  const [tab] = await Promise.all([page.context().waitForEvent('page'), found.click({ modifiers: ['ControlOrMeta'] })]);
  await expect(getNote(tab, 'Pots').locator('.SearchHighlightSpan')).toHaveText('fern');
  await found.click();
  await expect(getNote(page, 'Pots').locator('.SearchHighlightSpan')).toHaveText('fern');
  await page.keyboard.press('Escape');
  await expect(page.locator('.Element:focus')).toHaveText('Pots for the ferns');
  await page.locator('.ClearSearchToast').click();
  await expect(page.locator('.SearchHighlightSpan')).toHaveCount(0);

  // A search that has found nothing here leaves nothing behind.
  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('cactus');
  await expect(page.locator('.ClearSearchToast')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.locator('.ClearSearchToast')).toHaveCount(0);

  // Whoever knows a name does not wait for the list.
  for (const name of ['Pots for the ferns', 'Far ferns']) {
    await page.keyboard.press('ControlOrMeta+f');
    await page.keyboard.type(`${name}\n`);
    await expect(getNote(page, name)).toBeInViewport();
  }
});

test('without the board search, matches are counted by board; pointers lead to far news', async ({ page, scene }) => {
  const { seed, stores, boardId, owner } = scene;
  stores.users.update(owner.userId, { flags: { boardSearch: false } });
  const shedId = seed.add('BOARD', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Shed' } });
  seed.add('CARD', shedId, { location: onCanvas(shedId, 4, 4), content: { textContent: 'Pots for the ferns' } });
  const farId = addNote(scene, 'Far ferns', 20, 400);
  stores.notifications.save({
    _id: 'news',
    type: 'BOARD_UPDATE',
    userId: owner.userId,
    elementId: boardId,
    timestamp: Date.now(),
    details: { elementChanges: { [farId]: { elementType: 'CARD' } } },
  });
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);

  await page.getByRole('button', { name: '1 change out of view' }).click();
  await expect(getNote(page, 'Far ferns')).toBeInViewport();

  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('t:card fern');
  await expect(page.locator('.ElementSearchResult')).toHaveText([/1 match in your current board$/, /Shed1 match$/]);
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key);
  await expect(getNote(page, 'Pots').locator('.SearchHighlightSpan')).toHaveText('fern');
  await expect(page.locator('.ElementSearchResult')).toHaveText([/garden1 match$/, /Shed1 match$/]);
});

test('a word that was found is in view in a long document and a long thread', async ({ page, scene }) => {
  const { seed, boardId, owner, stores } = scene;
  const lines = Array.from({ length: 100 }, (_, index) => (index === 60 ? 'Ferns like shade' : `Line ${index}`));
  const textContent = {
    type: 'doc',
    content: lines.flatMap((line) => convertSimpleStringToTiptapContent(line).content),
  };
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 4, 20), content: { title: 'Care', textContent } });
  const threadId = seed.add('COMMENT_THREAD', boardId, {
    location: onCanvas(boardId, 30, 20),
    content: { collapsed: true },
  });
  for (const [index, line] of lines.entries()) {
    const text = convertSimpleStringToTiptapContent(line);
    const comment = { _id: `cm_${stores.ids.nextElementId()}`, threadId, userId: owner.userId, createdAt: index, text };
    stores.comments.save({ comment, isDeleted: false });
  }
  await visitBoard(page, scene);

  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('fern');
  await expect(page.locator('.CommentThread .SearchHighlightSpan')).toBeInViewport();
  await page.locator('.Document .icon-container').dblclick();
  await expect(page.locator('.DocumentModal .SearchHighlightSpan')).toBeInViewport();
});
