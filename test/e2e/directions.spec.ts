import { expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getNote, test, visitBoard } from './scene.ts';

/** The side on which the text stands in the nearest element of that kind. */
const getSide = (page: Page, text: string, around: string) =>
  page.evaluate(
    ([wanted, selector]) => {
      const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      while (texts.nextNode() && !texts.currentNode.nodeValue?.startsWith(wanted));
      const range = document.createRange();
      range.selectNodeContents(texts.currentNode);
      const [inner, outer] = [range, texts.currentNode.parentElement?.closest(selector)].map((part) =>
        part?.getBoundingClientRect(),
      );
      return inner && outer && (inner.left - outer.left < outer.right - inner.right ? 'left' : 'right');
    },
    [text, around],
  );

test('each line, cell and name begins where its own first letter says, and so does its box', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  const data = [[{ value: 'Price' }, { value: 'السعر (USD)' }]];
  seed.add('TABLE', boardId, {
    location: onCanvas(boardId, 44, 4),
    content: { tableContent: { data, colWidthsGU: [20, 20] } },
  });
  const listId = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 44, 20) });
  for (const [order, text] of ['Milk', 'خبز (2)'].entries()) {
    const content = { textContent: convertSimpleStringToTiptapContent(text) };
    seed.add('TASK', listId, { location: inList(listId, order), content });
  }
  const code = { type: 'codeBlock', content: [{ type: 'text', text: 'print("نص")' }] };
  const textContent = {
    type: 'doc',
    content: [{ type: 'paragraph', content: [{ type: 'text', text: 'مثال' }] }, code],
  };
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 4, 40), content: { title: 'وثيقة (1)', textContent } });
  const { userId } = await scene.signUp({ givenName: 'أحمد', familyName: 'الخطيب' });
  const reactions = [{ userId, emojiCode: '1F44D', timestamp: 0 }];
  const mention = {
    type: 'text',
    text: '@สมชาย',
    marks: [{ type: 'textMention', attrs: { userId, mentionKey: 'm' } }],
  };
  const thanks = [{ type: 'text', text: 'شكرا ' }, mention, { type: 'text', text: ' https://a.example/ نعم' }];
  seed.add('CARD', boardId, {
    location: onCanvas(boardId, 4, 30),
    content: { reactions, textContent: { type: 'doc', content: [{ type: 'paragraph', content: thanks }] } },
  });
  await visitBoard(page, scene);

  await getNote(page, 'One tree').click();
  await getNote(page, 'One tree').click();
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.press('End');
  await page.keyboard.type('\n- شجرة (a)\n');
  const bullet = page.locator('.Card li').last();
  await expect(bullet, 'a new item follows the one before it').toHaveCSS('direction', 'rtl');
  await page.keyboard.type('Oak');
  await expect(bullet).toHaveCSS('direction', 'ltr');

  for (const [text, around, side] of [
    ['One tree', '.Card', 'left'],
    ['شجرة', '.Card', 'right'],
    ['Oak', '.Card', 'left'],
    ['Price', '.TableCell', 'left'],
    ['السعر', '.TableCell', 'right'],
    ['خبز', '.Task', 'right'],
  ]) {
    expect.soft(await getSide(page, text, around), text).toBe(side);
  }
  // This one stands in the middle: its first letter is to the right of its number.
  const places = await page
    .locator('.Document')
    .getByText('وثيقة (1)')
    .evaluate(({ firstChild }) =>
      [0, 7].map((at) => {
        const range = document.createRange();
        range.setStart(firstChild as Text, at);
        range.setEnd(firstChild as Text, at + 1);
        return range.getBoundingClientRect().left;
      }),
    );
  expect(places[0]).toBeGreaterThan(places[1]);

  const pieces = page.locator('.MentionEntity, .autolink');
  expect(
    await pieces.evaluateAll((nodes) => nodes.map((node) => node.getClientRects().length)),
    'a mention and an address stay in one piece',
  ).toEqual([1, 1]);

  await page.locator('.ElementReactionPill').hover();
  await expect(page.getByRole('tooltip')).toHaveText('أحمد الخطيب reacted');
  expect(await getSide(page, ' reacted', '[role=tooltip]'), 'the sentence around a name is an English one').toBe(
    'right',
  );

  const getBoxLeft = async (text: string) =>
    (await page.locator('.Task', { hasText: text }).getByRole('checkbox').boundingBox())?.x ?? 0;
  expect((await getBoxLeft('خبز')) - (await getBoxLeft('Milk'))).toBeGreaterThan(200);

  await page.locator('.Document .FileIcon').dblclick();
  await page.getByRole('dialog').locator('pre').waitFor();
  expect(await getSide(page, 'print', 'pre')).toBe('left');
});
