import { expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { drag, drop, moveDrag, startDrag } from './dragging.ts';
import { getBox, waitForZoom } from './pageSteps.ts';
import { addNote, getNote, join, storeToken, test, visitBoard } from './scene.ts';

const getTool = (page: Page) => page.locator('#element-tool-comment-thread');
const getTexts = (page: Page) => page.locator('.Comment .CommentEditor');
const expectEditor = (page: Page) => expect(page.locator('.CommentThread [contenteditable=true]')).toBeFocused();

test('two people talk in a thread, and the typing mark comes and goes with its owner', async ({ browser, scene }) => {
  const mira = await join(browser, scene, 'Mira');
  const ravi = await join(browser, scene, 'Ravi', PERMISSION_VALUES.READ_AND_FEEDBACK);

  await drag(ravi, getTool(ravi), { x: 600, y: 300 });
  await expectEditor(ravi);
  await expect(mira.getByText('Ravi Oduya started this thread')).toBeVisible();
  await ravi.keyboard.type('Oak, @mi');
  await expect(mira.getByText('Ravi Oduya is typing')).toBeVisible();
  await expect(ravi.getByRole('option')).toContainText('Mira Oduya');
  await ravi.keyboard.type('\nor pine?\n');
  await expect(getTexts(mira)).toHaveText(['Oak, @Mira or pine?']);
  await expect(mira.locator('.MentionEntity')).toHaveText('@Mira');
  await expect(mira.getByText('is typing')).toBeHidden();
  await expect(ravi.locator('.CommentComposer [data-placeholder]')).toHaveAttribute('data-placeholder', 'Reply');

  await ravi.keyboard.type('Or ash');
  await mira.locator('.CommentComposer').click();
  await expectEditor(mira);
  await mira.keyboard.type('Oak');
  expect(await mira.getByRole('button', { name: 'Undo' }).isEnabled(), 'nothing is sent that could go back').toBe(
    false,
  );
  await mira.getByRole('button', { name: 'Send' }).click();
  await expect(getTexts(ravi).last()).toHaveText('Oak');
  await expectEditor(ravi);

  await expect(mira.getByText('Ravi Oduya is typing')).toBeVisible();
  await ravi.context().close();
  await expect(mira.getByText('is typing')).toBeHidden({ timeout: 4000 });

  await getTexts(mira).last().dblclick();
  await expect(mira.locator('.Comment [contenteditable=true]')).toBeFocused();
  await mira.keyboard.type(', surely');
  await mira.mouse.click(1100, 700);
  await expect(getTexts(mira).last()).toHaveText('Oak, surely');
  await mira.keyboard.press('Control+z');
  await expect(getTexts(mira).last()).toHaveText('Oak');
});

test('a comment before the beginning of a board is in view for others, too', async ({ browser, page, scene }) => {
  addNote(scene, 'Pond', 4, 250);
  await visitBoard(page, scene);
  const ravi = await join(browser, scene, 'Ravi', PERMISSION_VALUES.READ_AND_FEEDBACK);
  await ravi.keyboard.press('z');
  await waitForZoom(ravi);
  await drag(ravi, getTool(ravi), { x: 250, y: 140 });
  await expectEditor(ravi);
  await ravi.keyboard.type('Start here\n');

  const viewport = page.locator('#canvas-viewport');
  await expect.poll(() => viewport.evaluate((node) => node.scrollLeft)).toBeGreaterThan(0);
  await viewport.evaluate((node) => node.scrollTo(0, 0));
  await expect(getTexts(page)).toHaveText('Start here');
  await expect(getTexts(page)).toBeInViewport({ ratio: 1 });
});

test('a long thread opens at its end beside its pin, and shows what is sent', async ({ browser, scene }) => {
  const { seed, boardId, stores, owner } = scene;
  const location = { parentId: boardId, section: 'CANVAS', position: { x: 30, y: 10 } } as const;
  const threadId = seed.add('COMMENT_THREAD', boardId, { location, content: { collapsed: true } });
  for (let createdAt = 1; createdAt <= 20; createdAt++) {
    const text = convertSimpleStringToTiptapContent(`Remark ${createdAt}`);
    const comment = { _id: `cm_${stores.ids.nextElementId()}`, threadId, userId: owner.userId, text, createdAt };
    stores.comments.save({ comment, isDeleted: false });
  }
  const mira = await join(browser, scene, 'Mira');

  await mira.getByRole('button', { name: 'Comment thread' }).click();
  await expect(getTexts(mira).last()).toBeInViewport();
  await getTexts(mira).first().scrollIntoViewIfNeeded();
  await mira.locator('.CommentComposer').click();
  await expectEditor(mira);
  await mira.keyboard.type('The last\n');
  await expect(getTexts(mira).last()).toHaveText('The last');
  await expect(getTexts(mira).last()).toBeInViewport();
});

test('a board drawn for an export names those who have commented on it, and has its pins', async ({ page, scene }) => {
  const { seed, boardId, stores, owner, origin } = scene;
  const { userId } = await scene.signUp({ givenName: 'Ravi', familyName: 'Oduya' });
  const threadId = seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 50, 10) });
  const comment = { _id: `cm_${stores.ids.nextElementId()}`, threadId, userId, createdAt: 1 };
  stores.comments.save({ comment: { ...comment, text: convertSimpleStringToTiptapContent('Oak') }, isDeleted: false });
  const place = { section: 'ATTACHED', position: { x: '50%', y: '50%' } } as const;
  seed.add('COMMENT_THREAD', boardId, { location: { parentId: addNote(scene, 'Pond', 4, 20), ...place } });

  await storeToken(page, owner.token);
  await page.goto(`${origin}/preview/${boardId}`);
  await expect(page.locator('.CommentThread')).toContainText('Ravi Oduya');
  await expect(getNote(page, 'Pond').locator('~ * .CommentThreadCollapsed')).toBeVisible();
});

test('a thread that rests on a note or a column becomes its pin, and a draft is not lost unasked', async ({
  browser,
  scene,
}) => {
  scene.seed.add('COLUMN', scene.boardId, { location: onCanvas(scene.boardId, 50, 10) });
  const mira = await join(browser, scene, 'Mira');

  await startDrag(mira, getTool(mira));
  for (const host of ['.Card', '.column-header']) {
    await expect(async () => {
      await moveDrag(mira, mira.locator(`.CanvasElement ${host}`));
      await expect(mira.locator(`.Element:has(> .attach-mode-drop-padding) ${host}`)).toBeAttached({ timeout: 1000 });
    }).toPass();
  }
  const button = await getBox(mira.getByRole('button', { name: 'Collapse column' }));
  await moveDrag(mira, { x: button.x + button.width / 2, y: button.y + button.height });
  await drop(mira);
  await expectEditor(mira);
  await mira.keyboard.type('Which kind?\nAnd how');
  await mira.mouse.click(1100, 700);
  await expect(mira.locator('.CommentThread')).toBeHidden();

  const questions: string[] = [];
  mira.on('dialog', (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });
  await mira.close({ runBeforeUnload: true });
  await expect.poll(() => questions).toEqual(['beforeunload']);

  const reader = await join(browser, scene, 'Ines', PERMISSION_VALUES.READ_ONLY);
  await expect(reader.locator('.ColumnFrame ~ * .CommentAttached')).toHaveText('1');
  await reader.getByRole('button', { name: 'Comment thread' }).click();
  await expect(getTexts(reader)).toHaveText(['Which kind?']);
  await expect(reader.locator('.CommentComposer')).toHaveCount(0);
});

const DEPARTURES: Record<string, (page: Page) => Promise<unknown>> = {
  'a step back': (page) => page.goBack(),
  'a reload': (page) => page.reload(),
};

for (const [name, depart] of Object.entries(DEPARTURES)) {
  test(`the edit of a posted comment is saved by ${name}`, async ({ page, scene }) => {
    const { seed, boardId, stores, owner } = scene;
    const threadId = seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 50, 10) });
    const _id = `cm_${stores.ids.nextElementId()}`;
    const text = convertSimpleStringToTiptapContent('Oak');
    stores.comments.save({ comment: { _id, threadId, userId: owner.userId, createdAt: 1, text }, isDeleted: false });
    await storeToken(page, owner.token);
    await page.goto(scene.origin);
    await page.locator('.CanvasElement .Board').dblclick();

    await getTexts(page).dblclick();
    await expect(page.locator('.Comment [contenteditable=true]')).toBeFocused();
    await page.keyboard.type(', surely');
    await depart(page);
    await expect.poll(() => JSON.stringify(stores.comments.get(_id))).toContain('Oak, surely');
  });
}
