import { buildRegistration } from '#server/testing/apiClient.ts';
import { enter, submitLogin, waitForBoard } from './accounts.ts';
import { type Desktop, enterNewAccountOnDesktop, setCloseMessage, test, typeLastWords } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';
import {
  deleteTogether,
  expectBoard,
  expectFormattedNote,
  expectNotes,
  getNote,
  moveTogether,
  readBoard,
  registerAndArrive,
  reloadAndFindAllInPlace,
  signOutAndIn,
  writeFormattedNote,
  writeNote,
} from './noteJourney.ts';

test.slow();

test('a person signs up and arranges notes in the window, and a browser follows', async ({
  startDesktop,
  page: tab,
}) => {
  const { page, goTo } = await startDesktop();
  const registration = buildRegistration();
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  const expectTabToFollow = async () => {
    await tab.setViewportSize(await page.evaluate(() => ({ width: innerWidth, height: innerHeight })));
    await expectBoard(tab, await readBoard(page));
  };

  await goTo('/register');
  await registerAndArrive(page, registration);
  await tab.goto('/');
  await submitLogin(tab, registration);
  await waitForBoard(tab);
  await signOutAndIn(page, registration);

  await writeFormattedNote(page, { x: 300, y: 200 });
  await expectFormattedNote(tab);
  await writeNote(page, 'Bench', { x: 300, y: 400 });
  await writeNote(page, 'Gate', { x: 700, y: 200 });
  await writeNote(page, 'Well', { x: 700, y: 400 });
  await moveTogether(page, ['Bench', 'Gate', 'Well']);
  await expectTabToFollow();
  await deleteTogether(page, ['Gate', 'Well']);
  await expectTabToFollow();

  await reloadAndFindAllInPlace(page);
  await expectFormattedNote(page);
  await writeNote(tab, 'From the browser', { x: 700, y: 200 });
  await expect(page.getByText('From the browser')).toBeVisible();
  await writeNote(page, 'After the reload', { x: 700, y: 400 });
  await expectTabToFollow();

  expect(errors).toEqual([]);
});

const ENDINGS: Record<string, (desktop: Desktop) => unknown> = {
  'its close button': ({ pressClose }) => pressClose(),
  'a signal to the shell': ({ shell }) => shell.child.kill('SIGTERM'),
};

for (const [name, end] of Object.entries(ENDINGS)) {
  test(`the last word outlasts ${name}, even while the service is away`, async ({
    startDesktop,
    service,
    page: tab,
  }) => {
    const first = await startDesktop();
    const account = await enterNewAccountOnDesktop(first, service);
    await writeNote(first.page, 'Before', { x: 700, y: 400 });
    await service.stop();
    await typeLastWords(first.page);
    await end(first);
    expect(await first.shell.ended).toBe(0);

    await service.start();
    const second = await startDesktop();
    await expectNotes(second.page, ['Before', 'The last word']);
    await enter(tab, service.origin, account);
    await expectNotes(tab, ['Before', 'The last word']);
  });
}

test('a reload keeps the last word, and closing asks while something would be lost', async ({
  startDesktop,
  service,
  page: tab,
}) => {
  const desktop = await startDesktop();
  const { page, pressClose, shell } = desktop;
  await enter(tab, service.origin, await enterNewAccountOnDesktop(desktop, service));
  await typeLastWords(page);
  await page.reload();
  await expectNotes(page, ['The last word']);
  await expectNotes(tab, ['The last word']);

  // This edit is the page's first, so that leaving the page is the first to hand anything over.
  await getNote(page, 'The last word').dblclick();
  await page.keyboard.press('End');
  await page.keyboard.type(' of all');
  await page.reload();
  await expectNotes(page, ['The last word of all']);
  await expectNotes(tab, ['The last word of all']);

  await setCloseMessage(page);
  const question = page.getByRole('alertdialog', { name: 'In-progress uploads' });
  await pressClose();
  await expect(question).toBeVisible();
  await setCloseMessage(page, false);
  await expect(question).toBeHidden();

  await setCloseMessage(page);
  for (const name of ['Keep open', 'Close anyway']) {
    await expect(question).toBeHidden();
    await pressClose();
    await question.getByRole('button', { name }).click();
  }
  expect(await shell.ended).toBe(0);
});
