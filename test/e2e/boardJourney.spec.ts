import { expect, type Page } from '@playwright/test';
import { enterNewAccount } from './accounts.ts';
import { createBoard, expectCount, expectTrail, followBreadcrumb, getTileIcon, openBoard } from './boardJourney.ts';
import { enterNewAccountOnDesktop, test } from './desktopFixtures.ts';
import { dragOntoTile } from './dragging.ts';
import { dragOutOfInboxAndBack, expectInbox, openInbox } from './inboxJourney.ts';
import { writeNote } from './noteJourney.ts';

async function walkThroughBoards(page: Page) {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  const notes = page.locator('#canvas-viewport .Card');

  await test.step('nest boards', async () => {
    for (const title of ['Studio', 'Garden', 'Pond']) {
      await createBoard(page, title, { x: 300, y: 250 });
      await openBoard(page, title);
    }
    await expectTrail(page, ['Home', 'Studio', 'Garden', 'Pond']);
    await page.reload();
    await expectTrail(page, ['Home', 'Studio', 'Garden', 'Pond']);

    await followBreadcrumb(page, 'Studio');
    await expectCount(page, 'Garden', '1 board');
    await followBreadcrumb(page, 'Home');
    await expectCount(page, 'Studio', '1 board');
  });

  await test.step('drop notes on a tile', async () => {
    await createBoard(page, 'Budget', { x: 500, y: 250 });
    await expectCount(page, 'Budget', '0 cards');
    for (const text of ['First', 'Second']) {
      await writeNote(page, text, { x: 300, y: 450 });
      await dragOntoTile(page, notes, getTileIcon(page, 'Budget'));
      await expect(notes).toHaveCount(0);
    }
    await expectCount(page, 'Budget', '2 cards');

    await openBoard(page, 'Budget');
    await expect(notes).toHaveText(['First']);
  });

  await test.step('use the inbox', async () => {
    await openInbox(page);
    await expectInbox(page, ['Second']);
    await dragOutOfInboxAndBack(page, 'Second');
  });

  expect(errors).toEqual([]);
}

test('a person nests boards and fills one, in a tab', async ({ page, service }) => {
  test.slow();
  await enterNewAccount(page, service.origin);
  await walkThroughBoards(page);
});

test('a person nests boards and fills one, in the desktop window', async ({ startDesktop, service }) => {
  test.slow();
  const desktop = await startDesktop();
  await enterNewAccountOnDesktop(desktop, service);
  await walkThroughBoards(desktop.page);
});
