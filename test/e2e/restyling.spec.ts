import { expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { clickAway } from './noteJourney.ts';
import { getNote, test, visitBoard } from './scene.ts';

type TraceEvent = { name: string; args: { elementCount?: number } };

const waitUntilDrawn = (page: Page) =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));

/** How many elements an act has the browser style anew at once. */
async function countRestyled(page: Page, act: () => Promise<unknown>) {
  const browser = page.context().browser();
  await waitUntilDrawn(page);
  await browser?.startTracing(page, { categories: ['devtools.timeline'] });
  await act();
  await waitUntilDrawn(page);
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser?.stopTracing()));
  const counts = traceEvents
    .filter(({ name }) => name === 'UpdateLayoutTree')
    .map(({ args }) => args.elementCount ?? 0);
  return Math.max(0, ...counts);
}

// One selector can make it the whole page: a `:has()` that asks for a part of a class, or is followed by "any element".
test('a selection, a hover and a typed letter have only what they touch styled anew', async ({
  page,
  scene: { seed, ...scene },
}) => {
  const { boardId } = scene;
  const data = Array.from({ length: 15 }, () => Array.from({ length: 20 }, () => ({ value: 'oak' })));
  const table = { tableContent: { data, colWidthsGU: data[0].map(() => 4) }, width: 80 };
  seed.add('TABLE', boardId, { location: onCanvas(boardId, 4, 20), content: table });
  const textContent = convertSimpleStringToTiptapContent(`${'Oak\n'.repeat(300)}Ash`);
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Plan', textContent } });
  await visitBoard(page, { seed, ...scene });

  // The styles of its headers come with the first cell that is selected.
  await page.getByRole('cell').first().click();
  await expect(page.locator('.GridSurface')).toBeVisible();
  await clickAway(page);
  expect(await countRestyled(page, () => getNote(page, 'One tree').click())).toBeLessThan(300);
  expect(await countRestyled(page, () => page.getByRole('cell').first().hover())).toBeLessThan(100);

  await page.locator('.Document .icon-container').dblclick();
  const text = page.locator('#document-modal-content');
  await expect(text).toBeFocused();
  await text.getByText('Oak').first().click();
  await expect(text.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type('en');
  await expect(text).toContainText('en');
  // The first letter of a paragraph changes elements there. Any other changes only the text, which styles nothing anew.
  await page.keyboard.press('Enter');
  await expect(text.locator('p')).toHaveCount(2);
  expect(await countRestyled(page, () => page.keyboard.type('s'))).toBeLessThan(100);
});
